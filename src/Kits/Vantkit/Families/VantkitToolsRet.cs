namespace Nimbrel.Vantkit;

/// <summary>The answer of a tool that opens or makes a link.</summary>
public class VantkitToolsRet : VantkitBaseRet
{
    [Wire("link")] public string? Link { get; set; }
}
