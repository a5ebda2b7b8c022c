using System.Collections;
using System.Globalization;
using KX.Const;
using KX.Core;
using KX.Utility;
using Nimbrel.Torrin;
using QuivMobile;
using Startup;

namespace KX.Manager;

// Downloads files with the publisher's download kit, and updates the kit every frame meanwhile.
public sealed partial class TorrinUpDater : ITorrinCallBack
{
    /// <summary>Seconds after which a failed download is retried during play.</summary>
    private const float RetryInterval = 20;

    /// <summary>The smallest download, in bytes, whose progress is shown. A smaller one ends before the player could read it.</summary>
    private const int MinReportedSize = 20 * 1024;

    private readonly Dictionary<ulong, Transfer> tasks = [];
    private readonly List<string> failed = [];
    private ITorrinMgr? kit;
    private bool? hasStarted;
    private Action<string>? arrived;
    private string progressText = "";
    private long arrivedSize;

    /// <summary>Bytes of the current file list that were installed before the download. The reported progress leaves them out.</summary>
    private long sizeBefore;

    /// <summary>Called with the progress of a download: kilobytes so far, kilobytes in total, and the text to show.</summary>
    public Action<int, int, string>? ProgressValueCallBack { get; set; }

    /// <summary>Whether downloads are paused. Files in transfer are completed.</summary>
    internal bool IsPaused { get; set; }

    /// <summary>The size of all files in the current file list, in bytes, including those that are installed.</summary>
    internal long TotalSize { get; private set; }

    internal long PresentSize => arrivedSize + tasks.Values.Sum(static file => file.Now);

    private IEnumerator StartKit()
    {
        while (hasStarted != true)
        {
            hasStarted = null;
            kit = IQuivLibrary.Installed!.CreateTorrinManager();
            kit.Init(CreateConfig(), this);
            while (hasStarted is null)
            {
                kit.Update();
                yield return null;
            }

            if (hasStarted == false) yield return Updater.AskToReconnect();
        }
    }

    private static TorrinConfig CreateConfig() => new()
    {
        maxDownTask = 5,
        resDir = Folders.Lasting,
        torrinServerUrl = torrinServerUrl,
        torrinProductId = torrinChannelId,
        torrinGameId = (int)ClientSettings.Current.CloudGameId,
        surgelProductId = SurgelUpdater.surgelChannelId,
        surgelAppVersion = SurgelUpdater.ProgramVersion,
        surgelResVersion = SurgelUpdater.Instance.SourceVersion,
    };

    private bool IsReady(string name) => kit!.IsFileReady(kit.GetFileId(name));

    /// <summary>Downloads files, and retries those that fail. Ends the update if a retry finds a newer edition on the server.</summary>
    /// <param name="names">The names of the files in the kit's list.</param>
    /// <param name="onArrival">Receives the name of each complete file.</param>
    private IEnumerator Fetch(IEnumerable<string> names, Action<string>? onArrival = null)
    {
        yield return TryFetch(names, onArrival);
        while (failed.Count > 0)
        {
            yield return isInPlay ? new WaitSeconds(RetryInterval) : Updater.AskToReconnect();
            // Starts the kit again, since only this fetches its current file list.
            hasStarted = null;
            yield return StartKit();
            if (version.Length > 0 && !IsReady(VersionFile)) yield return Abandon();
            yield return TryFetch([.. failed], onArrival);
        }
    }

    /// <summary>
    /// Gives up the update, because a newer edition was published. Restarts the game or, during play, leaves that edition to the next start.
    /// The routine never ends.
    /// </summary>
    private IEnumerator Abandon()
    {
        if (isInPlay) TargetResourcesUpdater.Instance.isForNextStart = true;
        else DeviceInfo.RestartApp();
        while (true) yield return null;
    }

    private IEnumerator TryFetch(IEnumerable<string> names, Action<string>? onArrival = null)
    {
        arrived = onArrival;
        failed.Clear();
        foreach (string name in names)
        {
            ulong task = kit!.DownloadFile(kit.GetFileId(name));
            if (task != ITorrinMgr.NoTask) tasks[task] = new Transfer(name);
            else GameLog.LogError($"{LogTexts.KitLacksFile}{name}");
        }

        CrashLoopGuard.IsPaused = true;
        while (tasks.Count > 0)
        {
            Pump();
            ReportProgress(PresentSize - sizeBefore, Math.Max(TotalSize - sizeBefore, tasks.Values.Sum(static file => file.Total)));
            yield return null;
        }

        CrashLoopGuard.IsPaused = false;
    }

    internal void Pump()
    {
        if (!IsPaused) kit?.Update();
    }

    private void ReportProgress(long now, long total)
    {
        if (ProgressValueCallBack is null || total < MinReportedSize) return;
        string text = string.Format(CultureInfo.InvariantCulture, progressText, Megabytes(now), Megabytes(total));
        ProgressValueCallBack((int)(now >> 10), (int)(total >> 10), text);
    }

    private static double Megabytes(long bytes) => Math.Round(bytes / 1048576.0, 2);

    private void Stop()
    {
        foreach (ulong task in tasks.Keys) kit!.RemoveTask(task);
        tasks.Clear();
    }

    // ---- Notifications of the kit ----------------------------------------------------------------------------

    void ITorrinCallBack.OnInitReturn(bool isSuccess, uint errorCode) => hasStarted = isSuccess;

    /// <summary>Handles the end of a download: calls <see cref="arrived"/> for a complete file, and notes a failed one for the next try.</summary>
    void ITorrinCallBack.OnDownloadReturn(ulong taskId, uint fileId, bool isSuccess, uint errorCode)
    {
        if (!tasks.Remove(taskId, out var file)) return;
        bool isDiskFull = !isSuccess && new QuivError(errorCode).Type == QuivErrorType.NoSpace;
        TargetResourcesUpdater.Instance.downloadProblem = isDiskFull ? FileProblem.ExplainFullDisk(Folders.Lasting) : null;
        if (isSuccess) arrived?.Invoke(file.Name);
        else failed.Add(file.Name);
    }

    void ITorrinCallBack.OnDownloadProgress(ulong taskId, long nowSize, long totalSize)
    {
        if (tasks.TryGetValue(taskId, out var file)) (file.Now, file.Total) = (nowSize, totalSize);
    }

    private sealed class Transfer(string name)
    {
        public readonly string Name = name;
        public long Now;
        public long Total;
    }
}
