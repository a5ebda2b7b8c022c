using System.Collections;
using KX.Core;
using KX.Utility;
using Startup;

namespace KX.Manager;

// The sub-packages come one after the other while somebody plays, one file at a time.
public partial class TargetResourcesUpdater
{
    private const double Megabyte = 1024 * 1024;

    /// <summary>Bytes a second that play can spare.</summary>
    private const double NeedSpeed = 512 * 1024;

    private const double ListTimeout = 5, FileTimeout = 5;

    /// <summary>When one file has failed as often, it may have changed.</summary>
    private const int MaxFailures = 4;

    private IReadOnlyList<SignedList> lists = [];
    private DownloadBatch? batch;
    private Task<bool> work = Task.FromResult(true);
    private Routine? targetCoroutine;

    /// <summary>Bytes of the present sub-package that were there before its download began.</summary>
    private long presentSize;

    [Exposed] public DownloadStage downloadStage { get; private set; } = DownloadStage.NotStart;

    /// <summary>Nobody plays, so the download may take the whole line.</summary>
    [Exposed] public bool forceFullSpeed { get; set; }

    /// <summary>The number of the sub-package that comes now, from 1.</summary>
    public int targetABDownloadIndex { get; set; } = 1;

    public bool isSmallABDownloadFinished { get; set; }

    /// <summary>It is known what the sub-packages hold.</summary>
    public bool targetSubpackcageJsonGetDone { get; set; }

    public bool isAvailMemEnoughForTargetABs { get; set; } = true;

    /// <summary>What is missing can't come during play: something newer was published, and it has to fit to that.</summary>
    [Exposed] public bool isForNextStart { get; internal set; }

    private static string Drafts => $"{Engine.Platform.Folders.Lasting}/patch/later";

    // ---- For scripts -----------------------------------------------------------------------------------------

    /// <summary>Without a meaning any more: it is known from the start how large the sub-packages are.</summary>
    [Exposed]
    public void EarlierCalculateTotalSize()
    {
    }

    /// <summary>Megabytes of the present sub-package.</summary>
    [Exposed] public float GetTargetTotalSize() => (float)((presentSize + (batch?.Size ?? 0)) / Megabyte);

    /// <summary>Megabytes of it that are there.</summary>
    [Exposed] public float GetTargetDownloadSize() => (float)((presentSize + (batch?.Received ?? 0)) / Megabyte);

    /// <summary>Begins, or goes on after a pause.</summary>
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

    /// <summary>What is on its way arrives, but nothing else is begun.</summary>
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

    /// <summary>Gives the download up. What has come stays.</summary>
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

    /// <summary>Takes what the sub-packages hold, or null when nobody knows.</summary>
    internal void TakeLists(IReadOnlyList<SignedList>? lists)
    {
        this.lists = lists ?? [];
        targetSubpackcageJsonGetDone = lists is not null;
        long missing = this.lists.Sum(list => ResFilesInfo.Of(list).Where(file => !JudgeResourcesHadAndClearNull(file.Key, file.Value.md5)).Sum(static file => (long)file.Value.size));
        isSmallABDownloadFinished = lists is not null && missing == 0;
        isForNextStart = Edition.Newest is null && !isSmallABDownloadFinished;
        // Scripts ask how much there is before they begin.
        if (targetABDownloadIndex <= this.lists.Count) batch = CreateBatch(ResFilesInfo.Of(this.lists[targetABDownloadIndex - 1]));

        isAvailMemEnoughForTargetABs = missing == 0 || Device.FreeStorage(Engine.Platform.Folders.Lasting) >= missing;
        if (!isAvailMemEnoughForTargetABs) GameLog.LogError("TargetResourcesUpdater Subpackcage Need extra Space!");
    }

    private IEnumerator Download()
    {
        // What was given up may still be writing. What was cut off begins afresh.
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
                if (!isThere) yield return LookForReason();
                if (isForNextStart) yield break;
            }

            SavaLocalInfoJson();
            PrefsUtil.SetInt(NextGroupKey, Math.Max(targetABDownloadIndex, PrefsUtil.GetInt(NextGroupKey, 0)));
            yield return Updater.InBackground(static () => LastWorkingVersion.Keep(hasMore: true));
            GameLog.Log($"TargetResourcesUpdater subpacket download finish {targetABDownloadIndex + 1}");
            StartupTelemetry.Send(targetABDownloadIndex + 104);
        }

        isSmallABDownloadFinished = true;
        (targetCoroutine, downloadStage) = (null, DownloadStage.NotStart);
    }

    /// <summary>The server is away for a while, or it has other files by now.</summary>
    private IEnumerator LookForReason()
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
        var coming = new DownloadBatch(atOnce: 1) { Timeout = FileTimeout, MaxFailures = MaxFailures };
        coming.Arrived += file => Place(file, files[file.Name]);
        coming.Missing += static file => GameLog.LogError($"TargetResourcesUpdater DownLoadFail:\n{file.Address}");
        coming.Reading += now => speed.Hold(now.Received, isFree: forceFullSpeed);

        presentSize = 0;
        foreach (var (name, info) in files)
        {
            if (JudgeResourcesHadAndClearNull(name, info.md5)) presentSize += info.size;
            else coming.Add(new WantedFile(name, GetTargetABPath(name), SafePath.Combine(Drafts, name), info.md5, info.size));
        }

        return coming;
    }

    /// <summary>Only whole files get to where bundles lie.</summary>
    private void Place(WantedFile file, ResFilesInfo info)
    {
        string target = GetTargetSourceFolderABPath(file.Name, info.md5);
        Directory.CreateDirectory(Path.GetDirectoryName(target)!);
        File.Move(file.Target, target, overwrite: true);
        WriteTmpDownLoadFileInfo(file.Name, info);
    }
}
