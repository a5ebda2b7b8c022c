/*
 * Forwards analytics events to the kit; Init sets up the reporting for a channel and then sends a
 * first event through ReportEvent, with the real-time flag set.
 */
using Nimbrel.Vantkit;

namespace VantkitVelmora;

/// <summary>Reports events to the analytics services.</summary>
public sealed class VantkitReportModule : VantkitModuleBase
{
    public void Init(string channel)
    {
        VantkitReport.Init(channel);
        ReportEvent("REPORT_INIT_MODULE", new Dictionary<string, string> { ["uesrId"] = "" }, channel, true);
    }

    public void ReportEvent(string eventName, Dictionary<string, string> paramsDic, string spChannels, bool isRealTime) =>
        VantkitReport.ReportEvent(eventName, paramsDic, spChannels, isRealTime);
}
