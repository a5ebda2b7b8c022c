using System.Collections;
using KX.Core;
using KX.Utility;
using Startup;
using Velmora.Manager;

namespace KX.Manager;

// The sub-packages come one after the other while somebody plays, one file at a time.
public partial class TargetResourcesUpdater
{
    private const double Megabyte = 1024 * 1024;

    /// <summary>Bytes a second that play can spare.</summary>
    private const double NeedSpeed = 512 * 1024;

    private const double ListPatience = 5, FilePatience = 5;

    private SignedList[] lists = [];
    private Task<SignedList[]>? lookForLists;
    private DownloadBatch? batch;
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

    private static int SubPackages => UpdaterHandler.UpdaterConfig.Current.smallPkgCount;

    private static string Drafts => $"{Engine.Platform.Folders.Lasting}/patch/later";

    // ---- For scripts -----------------------------------------------------------------------------------------

    /// <summary>Finds out how large the sub-packages are, before any of them is wanted.</summary>
    [Exposed]
    public void EarlierCalculateTotalSize()
    {
        if (UpdaterHandler.UpdaterConfig.Current.enableUpdater && !targetSubpackcageJsonGetDone) Run(ReadLists());
    }

    /// <summary>Megabytes of the present sub-package.</summary>
    [Exposed] public float GetTargetTotalSize() => (float)((presentSize + (batch?.Size ?? 0)) / Megabyte);

    /// <summary>Megabytes of it that are there.</summary>
    [Exposed] public float GetTargetDownloadSize() => (float)((presentSize + (batch?.Received ?? 0)) / Megabyte);

    /// <summary>Begins, or goes on after a pause.</summary>
    [Exposed]
    public void StartSmallBundlesDownload()
    {
        if (SubPackages < targetABDownloadIndex)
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
        (batch, targetCoroutine, downloadStage) = (null, null, DownloadStage.NotStart);
        GameLog.Log(LogTexts.DownloadEnds);
    }

    // ---- The download ----------------------------------------------------------------------------------------

    private static Routine Run(IEnumerator routine) => Facade.GetManager<AsyncRequestManager>().StartRoutine(routine);

    private IEnumerator Download()
    {
        yield return ReadLists();
        for (; targetABDownloadIndex <= SubPackages; targetABDownloadIndex++)
        {
            batch = CreateBatch(ResFilesInfo.Of(lists[targetABDownloadIndex - 1]));
            batch.IsPaused = downloadStage != DownloadStage.Downloading;
            var work = batch.Run();
            while (!work.IsCompleted) yield return null;

            SavaLocalInfoJson();
            PrefsUtil.SetInt(NextGroupKey, Math.Max(targetABDownloadIndex, PrefsUtil.GetInt(NextGroupKey, 0)));
            GameLog.Log($"TargetResourcesUpdater subpacket download finish {targetABDownloadIndex + 1}");
            StepReports.Send(targetABDownloadIndex + 104);
        }

        isSmallABDownloadFinished = true;
        (batch, targetCoroutine, downloadStage) = (null, null, DownloadStage.NotStart);
    }

    /// <summary>Asks for what all sub-packages hold, until the server has told.</summary>
    private IEnumerator ReadLists()
    {
        lookForLists ??= Task.Run(FetchLists);
        while (!lookForLists.IsCompleted) yield return null;
        if (targetSubpackcageJsonGetDone) yield break;
        lists = lookForLists.Result;
        targetSubpackcageJsonGetDone = true;

        long missing = lists.Sum(list => ResFilesInfo.Of(list).Where(file => !JudgeResourcesHadAndClearNull(file.Key, file.Value.md5)).Sum(static file => (long)file.Value.size));
        if (Device.FreeStorage(Engine.Platform.Folders.Lasting) >= missing) yield break;
        GameLog.LogError("TargetResourcesUpdater Subpackcage Need extra Space!");
        isAvailMemEnoughForTargetABs = false;
    }

    private static Task<SignedList[]> FetchLists() => Task.WhenAll(Enumerable.Range(1, SubPackages).Select(static async number =>
    {
        string address = $"{Addresses.SubPackage(number)}?v={PVersion.serverResVer}";
        for (int failures = 0; ; failures++)
        {
            try
            {
                if (await SignedList.Fetch(address, ListPatience) is { } list) return list;
            }
            catch (IOException exception)
            {
                GameLog.Log($"TargetResourcesUpdater OnSubJsonAsyncLoaded download fail jsonName:{address} {exception.Message}");
            }

            await Task.Delay(TimeSpan.FromSeconds(Math.Min(30, 1 + failures)));
        }
    }));

    private DownloadBatch CreateBatch(Dictionary<string, ResFilesInfo> files)
    {
        var speed = new SpeedLimit(NeedSpeed);
        var coming = new DownloadBatch(atOnce: 1) { Patience = FilePatience };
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
