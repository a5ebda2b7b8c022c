namespace Nimbrel.Vantkit;

/// <summary>The answer to a call that only one channel knows.</summary>
public class VantkitExtendRet : VantkitBaseRet
{
    [Wire("channel")] public string? Channel { get; set; }

    [Wire("extend_method_name")] public string? ExtendMethodName { get; set; }
}
