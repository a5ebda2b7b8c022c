namespace Nimbrel.Vantkit;

/// <summary>Whether the carrier charges for the traffic.</summary>
public class VantkitToolsFreeFlowRet : VantkitBaseRet
{
    [Wire("freeflow_info")] public VantkitToolsFreeFlowInfo? FreeFlowInfo { get; set; }
}
