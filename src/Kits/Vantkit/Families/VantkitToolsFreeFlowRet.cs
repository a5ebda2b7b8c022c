namespace Nimbrel.Vantkit;

/// <summary>The answer with the carrier's terms for free traffic.</summary>
public class VantkitToolsFreeFlowRet : VantkitBaseRet
{
    [Wire("freeflow_info")] public VantkitToolsFreeFlowInfo? FreeFlowInfo { get; set; }
}
