namespace Nimbrel.Vantkit;

/// <summary>The answer to an operation that only one channel has.</summary>
public class VantkitExtendRet : VantkitBaseRet
{
    [Wire("channel")] public string? Channel { get; set; }

    [Wire("extend_method_name")] public string? ExtendMethodName { get; set; }
}
