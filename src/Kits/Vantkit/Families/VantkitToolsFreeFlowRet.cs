namespace Nimbrel.Vantkit;

/// <summary>The answer to <see cref="VantkitTools.GetFreeFlowInfo"/>.</summary>
public class VantkitToolsFreeFlowRet : VantkitBaseRet
{
    [Wire("freeflow_info")] public VantkitToolsFreeFlowInfo? FreeFlowInfo { get; set; }
}
