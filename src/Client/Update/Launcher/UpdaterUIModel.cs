using System.Globalization;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>The data of the launcher screen: two lines of text, and the progress of the start.</summary>
[Exposed]
public class UpdaterUIModel : UpdaterModel
{
    private const double Kilobyte = 1024;
    private const double Megabyte = 1024 * 1024;

    /// <summary>The parts of the remaining progress bar for a step of the start that takes about a second, and for all downloads together.</summary>
    private const float ShortStep = 0.2f, Downloads = 0.9f;

    /// <summary>The size of a download by a kit that takes half of <see cref="Downloads"/>, in bytes.</summary>
    private const double SmallDownload = 4 * Megabyte;

    private readonly StartupProgress startupProgress = new();

    /// <summary>The bytes that the next downloads have together; see <see cref="ExpectDownloads"/>.</summary>
    private double expectedSize;

    /// <summary>The number of downloads so far, and the part of the remaining progress bar for the current one.</summary>
    private int downloads;
    private float downloadPart;

    [Exposed] public InitSceneUIManager? initSceneUIManager { get; set; }

    // ---- What is shown ---------------------------------------------------------------------------------------

    /// <summary>The main line of text on the launcher screen.</summary>
    [Exposed] public string importentMessage { get; set; } = "";

    /// <summary>The second line of text on the launcher screen, below <see cref="importentMessage"/>.</summary>
    [Exposed] public string message { get; set; } = "";

    /// <summary>The progress of the current step, 0 to 1.</summary>
    [Exposed] public float progress { get; set; }

    /// <summary>The progress of the whole start, 0 to 1. It never decreases.</summary>
    internal float WholeProgress => startupProgress.Value;

    /// <summary>Whether <see cref="downloadTimeStr"/> and <see cref="downloadSpeedStr"/> are shown.</summary>
    [Exposed] public bool updateFlag { get; set; }

    /// <summary>Whether <see cref="WholeProgress"/> is shown as a percentage.</summary>
    [Exposed] public bool showProcess { get; set; }

    [Exposed] public string updateTime { get; set; } = "";

    [Exposed] public string downloadTimeStr { get; set; } = "";

    [Exposed] public string downloadSpeedStr { get; set; } = "";

    [Exposed] public string? version { get; set; }

    // ---- Downloads -------------------------------------------------------------------------------------------

    /// <summary>The size of the current download in bytes.</summary>
    [Exposed] public double totalSize { get; set; }

    /// <summary>The time of the last speed measurement, in seconds since the start of the program.</summary>
    [Exposed] public float lastTime { get; set; }

    /// <summary>The bytes that were downloaded up to the last speed measurement. 0 restarts the measurement.</summary>
    [Exposed] public double lastSize { get; set; }

    /// <summary>Kilobytes downloaded between the last two speed measurements.</summary>
    [Exposed] public float downloadSpeed { get; set; }

    /// <summary>The download speed between the last two measurements, in kilobytes per second.</summary>
    [Exposed] public float averageSpeed { get; set; }

    /// <summary>The minimum time between two speed measurements, in seconds.</summary>
    [Exposed] public float interval { get; set; } = 1;

    /// <summary>The time between the last two speed measurements, in seconds.</summary>
    [Exposed] public float costTime { get; set; }

    [Exposed] public float luaSizeInTotal { get; set; } = 4;

    [Exposed] public bool luaUpdaterAvailable { get; set; }

    [Exposed] public bool resUpdaterAvailable { get; set; }

    // ---- Notifications of the updaters -----------------------------------------------------------------------

    public override void ChangeStage(UpdaterStage stage)
    {
        lastSize = 0;
        message = "";
        string? key = stage switch
        {
            UpdaterStage.UpdaterInitializing => "STAGE_INITIALIZING",
            UpdaterStage.PreLoading => "STAGE_PRELOADING",
            UpdaterStage.PreLoadingFinished => "STAGE_PRELOADFINISHED",
            _ => null,
        };
        if (key is not null) importentMessage = Texts.Of(key);
    }

    public override void PushMessage(UpdaterMessage message, object? obj)
    {
        if (message == UpdaterMessage.StartDownload) BeginDownload(Convert.ToDouble(obj, CultureInfo.InvariantCulture));
        else if (message == UpdaterMessage.LocalFileVerify) importentMessage = string.Format(Texts.Of("MSG_VERTIFY_LOCAL_FILE"), obj!);
        else if (message == UpdaterMessage.StartPatch) importentMessage = Texts.Of("MSG_START_PATCH");
        else if (message == UpdaterMessage.VerifyFault) importentMessage = string.Format(Texts.Of("MSG_VERIFY_FAULT"), obj!);
    }

    public override void ReportError(UpdaterErrorType errorType, string file, string error)
    {
        base.ReportError(errorType, file, error);
        message = updateTime = "";
        importentMessage = $"<color=red>{errorType}({file}):{error}</color>\n";
    }

    // ---- Progress --------------------------------------------------------------------------------------------

    [Exposed]
    public void Reset()
    {
        progress = downloadSpeed = 0;
        lastSize = 0;
    }

    [Exposed]
    public void UpdateLoadingProgress(int curCount, int totalCount, string tips)
    {
        showProcess = false;
        updateFlag = true;
        importentMessage = tips;
        Advance(tips, curCount, totalCount);
    }

    [Exposed] public void UpdateProgress(float value) => Advance("step", value, 1);

    [Exposed]
    public void UpdateApplyProgress(double applied)
    {
        updateFlag = false;
        message = "";
        Advance("apply", applied, totalSize);
    }

    /// <summary>Shows the progress of the shader preparation, 0 to 1. This is the last step before the game itself.</summary>
    [Exposed]
    public void UpdateSVCProgress(float value)
    {
        importentMessage = Texts.AlmostThere;
        message = "";
        showProcess = false;
        Advance("shaders", value, 1, part: 1);
    }

    [Exposed]
    public void ClearProcess()
    {
        updateFlag = false;
        downloadTimeStr = "";
    }

    /// <summary>
    /// Announces the total size of the next downloads in bytes, so that each takes a part of the progress bar that corresponds to its size.
    /// </summary>
    internal void ExpectDownloads(double size) => expectedSize = size;

    /// <summary>Shows the progress of a download by the publisher's kits, in bytes. A lower fraction than in the last call begins the next one.</summary>
    internal void UpdateKitProgress(double downloaded, double total)
    {
        if (total != totalSize && (downloads == 0 || downloaded / Math.Max(1, total) < progress))
        {
            // The size of the next downloads is unknown. So a small one, such as a list of files, takes a small part of the progress bar.
            ExpectDownloads(total + SmallDownload);
            BeginDownload(total);
        }

        Advance($"download {downloads}", downloaded, total, downloadPart);
    }

    /// <summary>Shows the progress of a download, in bytes and in files.</summary>
    /// <param name="downloaded">Bytes so far, of <see cref="totalSize"/>.</param>
    /// <param name="curCount">The number of files that are done.</param>
    [Exposed]
    public void UpdateDownloadProgress(double downloaded, int curCount, int totalCount)
    {
        if (totalSize <= 0)
        {
            // The size of file lists is unknown. The text of the current step stays, instead of "0KB of 0KB".
            Advance($"download {downloads}", curCount, totalCount, part: 0);
            return;
        }

        showProcess = updateFlag = true;
        double sofar = Math.Min(totalSize, downloaded);
        MeasureSpeed(sofar);
        Advance($"download {downloads}", sofar, totalSize, downloadPart);
        string speed = averageSpeed >= Kilobyte ? $"{(int)(averageSpeed / Kilobyte)}MB" : $"{(int)Math.Max(0, averageSpeed)}KB";
        importentMessage = string.Format(CultureInfo.InvariantCulture, Texts.Downloading, Size(sofar), Size(totalSize), speed, curCount, totalCount);
    }

    private void BeginDownload(double size)
    {
        totalSize = size;
        downloads++;
        downloadPart = size > 0 ? (float)(Downloads * size / Math.Max(size, expectedSize)) : 0;
        expectedSize -= size;
    }

    private void MeasureSpeed(double sofar)
    {
        float now = (float)Time.RealTime;
        if (lastSize == 0) (downloadSpeed, averageSpeed, lastSize, lastTime) = (0, 0, sofar, now);
        else if (now - lastTime >= interval)
        {
            costTime = now - lastTime;
            downloadSpeed = (float)((sofar - lastSize) / Kilobyte);
            averageSpeed = downloadSpeed / costTime;
            (lastSize, lastTime) = (sofar, now);
        }

        if (sofar >= totalSize) downloadSpeed = averageSpeed = 0;
    }

    /// <summary>Sets the progress of a start step: how much of its work is done, and how much there is. A step without work is complete.</summary>
    /// <param name="part">The part of the remaining progress bar that the step takes, 0 to 1.</param>
    private void Advance(string step, double done, double all, float part = ShortStep)
    {
        progress = all > 0 ? (float)Math.Min(1, done / all) : 1;
        startupProgress.Report(step, progress, part);
    }

    private static string Size(double bytes) => bytes > Megabyte ? $"{(long)(bytes / Megabyte)}MB" : $"{(long)(bytes / Kilobyte)}KB";
}
