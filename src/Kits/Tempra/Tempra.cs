using Nimbrel.Vantkit;

namespace com.quorlane.tempra;

/// <summary>The publisher's performance kit: watches how evenly the pictures come, when the publisher wants to know.</summary>
public static class Tempra
{
    private const string StartSetting = "TEMPRA_START", Summary = "TEMPRA_FPS";

    private static FpsComponent? sampler;

    /// <summary>Hears what the kit says about the quality that suits this device.</summary>
    public static Action<string>? sQualityNotifyEvent { get; set; }

    /// <summary>Hears a code and two texts.</summary>
    public static Action<int, string, string>? sLogNotifyEvent { get; set; }

    /// <summary>Takes the kit's messages from now on. Without the library, the start message is one of the account kit's settings.</summary>
    public static void Init()
    {
        var host = new GameObject(nameof(TempraCallBackComponent));
        GameObject.KeepAcrossScenes(host);
        host.AddComponent<TempraCallBackComponent>().TempraStartCallback(VantkitTools.GetConfig(StartSetting, ""));
    }

    /// <summary>Begins to count, afresh if it did already.</summary>
    /// <param name="cusTs">A loss of so many pictures a second from one to the next counts as a drop; negative.</param>
    /// <param name="lTs1">Fewer pictures a second are bad; the next two are less so. 0 leaves one out.</param>
    /// <param name="dotFreq">Milliseconds from one sample that is kept to the next.</param>
    public static void StartFps(int cusTs, int lTs1, int lTs2, int lTs3, int dotFreq)
    {
        GameObject.Destroy(sampler.OrNull()?.GameObject);
        var host = new GameObject("Tempra samples");
        GameObject.KeepAcrossScenes(host);
        sampler = host.AddComponent<FpsComponent>();
        sampler.Recorder = new FpsRecorder(cusTs, [lTs1, lTs2, lTs3], dotFreq / 1000.0);
    }

    /// <summary>Tells the publisher how it was.</summary>
    internal static void Report(FpsInfo info) => VantkitReport.ReportEvent(Summary, info.ToDictionary(), "", isRealTime: true);
}
