using Nimbrel.Vantkit;

namespace com.quorlane.tempra;

/// <summary>The publisher's performance kit: records the frame rate if the publisher has enabled it.</summary>
public static class Tempra
{
    private const string StartSetting = "TEMPRA_START", Summary = "TEMPRA_FPS";

    private static FpsComponent? sampler;

    /// <summary>Called with the graphics quality that the performance kit recommends for this device.</summary>
    public static Action<string>? sQualityNotifyEvent { get; set; }

    /// <summary>Called with each log message of the performance kit: a code and two texts.</summary>
    public static Action<int, string, string>? sLogNotifyEvent { get; set; }

    /// <summary>Creates the receiver of the kit's messages, and starts recording if the configuration of the account kit enables it.</summary>
    public static void Init()
    {
        var host = new GameObject(nameof(TempraCallBackComponent));
        GameObject.KeepAcrossScenes(host);
        host.AddComponent<TempraCallBackComponent>().TempraStartCallback(VantkitTools.GetConfig(StartSetting, ""));
    }

    /// <summary>Starts recording the frame rate, and discards a recording that is running.</summary>
    /// <param name="cusTs">The smallest drop to count, as a negative number: the change in frames per second from one frame to the next.</param>
    /// <param name="lTs1">A frame rate below this is bad; the next two limits are less severe. 0 disables a limit.</param>
    /// <param name="dotFreq">The interval between stored samples, in milliseconds.</param>
    public static void StartFps(int cusTs, int lTs1, int lTs2, int lTs3, int dotFreq)
    {
        GameObject.Destroy(sampler.OrNull()?.GameObject);
        var host = new GameObject("Tempra samples");
        GameObject.KeepAcrossScenes(host);
        sampler = host.AddComponent<FpsComponent>();
        sampler.Recorder = new FpsRecorder(cusTs, [lTs1, lTs2, lTs3], dotFreq / 1000.0);
    }

    /// <summary>Reports a summary of the frame rate to the publisher.</summary>
    internal static void Report(FpsInfo info) => VantkitReport.ReportEvent(Summary, info.ToDictionary(), "", isRealTime: true);
}
