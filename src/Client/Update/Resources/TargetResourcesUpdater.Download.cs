using System.Collections;
using KX.Core;
using KX.Utility;
using Startup;

namespace KX.Manager;

// The download of the sub-packages during play, one file at a time.
public partial class TargetResourcesUpdater
{
    private const double Megabyte = 1024 * 1024;

    /// <summary>The bandwidth limit in bytes per second, which leaves enough for the game's own connection.</summary>
    private const double NeedSpeed = 512 * 1024;

    private const double ListTimeout = 5, FileTimeout = 5;

    /// <summary>Failed attempts for one file after which the server is asked whether it has a newer edition.</summary>
    private const int MaxFailures = 4;

    private IReadOnlyList<SignedList> lists = [];
    private DownloadBatch? batch;
    private Task<bool> work = Task.FromResult(true);
    private Routine? targetCoroutine;

    /// <summary>Bytes of the current sub-package that were installed before <see cref="batch"/> was created.</summary>
    private long presentSize;

    [Exposed] public DownloadStage downloadStage { get; private set; } = DownloadStage.NotStart;

    /// <summary>Whether the bandwidth limit is off. Only scripts set this.</summary>
    [Exposed] public bool forceFullSpeed { get; set; }

    /// <summary>The number of the current sub-package, from 1: the group of bundles that is downloaded now or next.</summary>
    public int targetABDownloadIndex { get; set; } = 1;

    public bool isSmallABDownloadFinished { get; set; }

    /// <summary>Whether the file lists of the sub-packages, which are downloaded during play, are known.</summary>
    public bool targetSubpackcageJsonGetDone { get; set; }

    public bool isAvailMemEnoughForTargetABs { get; set; } = true;

    /// <summary>
    /// Whether the missing bundles have to wait for the next start: they belong to a newer edition, or this run installs no updates.
    /// </summary>
    [Exposed] public bool isForNextStart { get; internal set; }

    /// <summary>
    /// A message for the player while the download of the sub-packages fails because the disk is full or can't be written; otherwise null.
    /// </summary>
    [Exposed] public string? downloadProblem { get; internal set; }

    private static string Drafts => $"{Engine.Platform.Folders.Lasting}/patch/later";

    // ---- For scripts -----------------------------------------------------------------------------------------

    /// <summary>Does nothing: the size of the sub-packages is known from the start. Kept for existing scripts.</summary>
    [Exposed]
    public void EarlierCalculateTotalSize()
    {
    }

    /// <summary>Returns the size in megabytes of the current sub-package: the group of bundles that is downloaded now or next.</summary>
    [Exposed] public float GetTargetTotalSize() => (float)((presentSize + (batch?.Size ?? 0)) / Megabyte);

    /// <summary>Returns how many megabytes of the current sub-package are installed or received.</summary>
    [Exposed] public float GetTargetDownloadSize() => (float)((presentSize + (batch?.Received ?? 0)) / Megabyte);

    /// <summary>Starts or resumes the download of the sub-packages, unless none is left or <see cref="isForNextStart"/> is set.</summary>
    [Exposed]
    public void StartSmallBundlesDownload()
    {
        if (isForNextStart || lists.Count < targetABDownloadIndex)
        {
            GameLog.Log(LogTexts.AllDownloaded);
            return;
        }

        if (downloadStage == DownloadStage.Downloading)
        {
            GameLog.Log(LogTexts.DownloadRunsAlready);
            return;
        }

        downloadStage = DownloadStage.Downloading;
        if (batch is not null) batch.IsPaused = false;
        targetCoroutine ??= Run(Download());
    }

    /// <summary>Pauses the download of the sub-packages. A file in transfer is completed.</summary>
    [Exposed]
    public void StopSmallBundleDownload()
    {
        if (downloadStage == DownloadStage.Downloading)
        {
            downloadStage = DownloadStage.NotStart;
            if (batch is not null) batch.IsPaused = true;
        }

        GameLog.Log(LogTexts.DownloadPauses);
    }

    [Exposed]
    public void RestartDownload()
    {
        StopSmallBundleDownload();
        OnDestroy();
        StartSmallBundlesDownload();
    }

    [Exposed] public void Stop() => OnDestroy();

    /// <summary>Cancels the download of the sub-packages. Complete files are kept.</summary>
    [Exposed]
    public void OnDestroy()
    {
        if (targetCoroutine is null) return;
        batch?.Stop();
        targetCoroutine.Stop();
        (targetCoroutine, downloadStage) = (null, DownloadStage.NotStart);
        GameLog.Log(LogTexts.DownloadEnds);
    }

    // ---- The download ----------------------------------------------------------------------------------------

    private static Routine Run(IEnumerator routine) => Facade.GetManager<AsyncRequestManager>().StartRoutine(routine);

    /// <summary>Sets the file lists of the sub-packages and the state that depends on them, e.g. <see cref="isForNextStart"/>.</summary>
    /// <param name="lists">The list of each sub-package in their order; null when they are unknown.</param>
    internal void SetSubPackageLists(IReadOnlyList<SignedList>? lists)
    {
        this.lists = lists ?? [];
        targetSubpackcageJsonGetDone = lists is not null;
        long missing = this.lists.Sum(list => ResFilesInfo.Of(list).Where(file => !JudgeResourcesHadAndClearNull(file.Key, file.Value.md5)).Sum(static file => (long)file.Value.size));
        isSmallABDownloadFinished = lists is not null && missing == 0;
        isForNextStart = Edition.Newest is null && !isSmallABDownloadFinished;
        // Scripts request the size before they start the download.
        if (targetABDownloadIndex <= this.lists.Count) batch = CreateBatch(ResFilesInfo.Of(this.lists[targetABDownloadIndex - 1]));

        isAvailMemEnoughForTargetABs = missing == 0 || Device.FreeStorage(Engine.Platform.Folders.Lasting) >= missing;
        if (!isAvailMemEnoughForTargetABs) GameLog.LogError("TargetResourcesUpdater Subpackcage Need extra Space!");
    }

    private IEnumerator Download()
    {
        // A cancelled download may still be writing. Partial files are discarded.
        while (!work.IsCompleted) yield return null;
        Engine.Platform.Folders.Delete(Drafts);
        for (; targetABDownloadIndex <= lists.Count; targetABDownloadIndex++)
        {
            for (bool isThere = false; !isThere;)
            {
                batch = CreateBatch(ResFilesInfo.Of(lists[targetABDownloadIndex - 1]));
                batch.IsPaused = downloadStage != DownloadStage.Downloading;
                work = batch.Run();
                while (!work.IsCompleted) yield return null;
                isThere = work is { IsCompletedSuccessfully: true, Result: true };
                if (!isThere) yield return HandleFailure();
                if (isForNextStart) yield break;
            }

            SavaLocalInfoJson();
            PrefsUtil.SetInt(LastCompleteGroupKey, Math.Max(targetABDownloadIndex, PrefsUtil.GetInt(LastCompleteGroupKey, 0)));
            yield return Updater.InBackground(static () => LastWorkingVersion.BackUp(hasMore: true));
            GameLog.Log($"TargetResourcesUpdater subpacket download finish {targetABDownloadIndex + 1}");
            StartupTelemetry.Send(targetABDownloadIndex + 104);
        }

        isSmallABDownloadFinished = true;
        (targetCoroutine, downloadStage) = (null, DownloadStage.NotStart);
    }

    /// <summary>
    /// Handles a failed download: ends the downloads of this run if the server has a newer edition, otherwise waits before the next attempt.
    /// </summary>
    private IEnumerator HandleFailure()
    {
        var look = Edition.IsOutdated(Addresses, ListTimeout);
        while (!look.IsCompleted) yield return null;
        isForNextStart = look is { IsCompletedSuccessfully: true, Result: true };
        if (isForNextStart) (targetCoroutine, downloadStage) = (null, DownloadStage.NotStart);
        else yield return new WaitSeconds((float)ListTimeout);
    }

    private DownloadBatch CreateBatch(Dictionary<string, ResFilesInfo> files)
    {
        var speed = new BandwidthLimiter(NeedSpeed);
        var coming = new DownloadBatch(maxConcurrent: 1) { Timeout = FileTimeout, MaxFailures = MaxFailures };
        coming.Arrived += file => Install(file, files[file.Name]);
        coming.Missing += static file => GameLog.LogError($"TargetResourcesUpdater DownLoadFail:\n{file.Address}");
        coming.Failed += error => downloadProblem = FileProblem.IsLasting(error) ? FileProblem.Explain(error, Engine.Platform.Folders.Lasting) : null;
        coming.Reading += now => speed.ThrottleTotal(now.Received, isFree: forceFullSpeed);

        presentSize = 0;
        foreach (var (name, info) in files)
        {
            if (JudgeResourcesHadAndClearNull(name, info.md5)) presentSize += info.size;
            else coming.Add(new WantedFile(name, GetTargetABPath(name), SafePath.Combine(Drafts, name), info.md5, info.size));
        }

        return coming;
    }

    /// <summary>Moves a completely downloaded bundle to the installed ones, and records it.</summary>
    private void Install(WantedFile file, ResFilesInfo info)
    {
        string target = GetTargetSourceFolderABPath(file.Name, info.md5);
        Directory.CreateDirectory(Path.GetDirectoryName(target)!);
        File.Move(file.Target, target, overwrite: true);
        WriteTmpDownLoadFileInfo(file.Name, info);
        downloadProblem = null;
    }
}
