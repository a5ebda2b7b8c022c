namespace Nimbrel.Vantkit;

/// <summary>The answer of an operation that opens or creates a link.</summary>
public class VantkitToolsRet : VantkitBaseRet
{
    [Wire("link")] public string? Link { get; set; }
}
