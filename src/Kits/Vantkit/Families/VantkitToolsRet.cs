namespace Nimbrel.Vantkit;

/// <summary>The result of opening a deep link or creating a short link.</summary>
public class VantkitToolsRet : VantkitBaseRet
{
    [Wire("link")] public string? Link { get; set; }
}
