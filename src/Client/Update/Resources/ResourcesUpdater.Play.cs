using System.Collections;
using KX.Core;

namespace KX.Manager;

// Patches that are downloaded during play. Scripts start and pause the download.
public partial class ResourcesUpdater
{
    private const double Megabyte = 1024 * 1024;

    private Action<List<ResPatchInfo>, PatchType>? afterDownload;
    private Action? inGameAfterApply;

    /// <summary>Returns how many megabytes of <see cref="exPatchList"/> are still to be downloaded.</summary>
    [Exposed]
    public float GetExResSize()
    {
        CalculateDownLoadSize(exPatchList);
        return (float)(exPatchList.Sum(static patch => patch.size) / Megabyte);
    }

    [Exposed]
    public void DownloadExRes()
    {
        if (!IsDone()) return;
        afterDownload = (patches, _) =>
        {
            Facade.instance?.SendMessageCommand("DOWNLOAD_EX_SUC");
            Run(ApplyPatchFile(patches));
        };
        Run(DownloadPatchFile(exPatchList, PatchType.Ex));
    }

    [Exposed] public void StopDownloadExRes() => InGameStopDownPatch();

    [Exposed] public void ContinueDownloadExRes() => InGameContinueDownPatch();

    [Exposed]
    public IEnumerator DownloadExBackground()
    {
        yield return DownloadPatchFile(exPatchList, PatchType.Ex);
        yield return ApplyPatchFile(exPatchList);
    }

    [Exposed]
    public void InGameStartDownPatch(List<ResPatchInfo> pathList, PatchType patchType)
    {
        if (downloadStage == DownloadStage.Pause)
        {
            InGameContinueDownPatch();
        }
        else if (IsDone())
        {
            afterDownload = InGameOverDownPatch;
            Run(DownloadPatchFile(pathList, patchType));
        }
    }

    /// <summary>Pauses the download of patches during play. Files in transfer are completed.</summary>
    [Exposed] public void InGameStopDownPatch() => Pause(true, DownloadStage.Downloading, DownloadStage.Pause);

    [Exposed] public void InGameContinueDownPatch() => Pause(false, DownloadStage.Pause, DownloadStage.Downloading);

    [Exposed]
    public void InGameOverDownPatch(List<ResPatchInfo> pathList, PatchType patchType)
    {
        inGameAfterApply = patchType == PatchType.Ex ? InGameOverApplyExPatch : null;
        Run(ApplyPatchFile(pathList));
    }

    /// <summary>
    /// Starts to download the unreleased patches. Runs after the installation of patches of type <see cref="PatchType.Ex"/> that
    /// <see cref="InGameStartDownPatch"/> has downloaded.
    /// </summary>
    [Exposed]
    public void InGameOverApplyExPatch()
    {
        if (preloadPatchList.Count > 0) InGameStartDownPatch(preloadPatchList, PatchType.Pre);
    }

    /// <summary>Does nothing: the installed files are known from the start. Kept for existing scripts.</summary>
    [Exposed]
    public IEnumerator InitResFileInfo()
    {
        yield break;
    }

    private static void Run(IEnumerator routine) => Facade.GetManager<AsyncRequestManager>().StartRoutine(routine);

    private void Pause(bool isPaused, DownloadStage from, DownloadStage to)
    {
        if (downloadStage != from || batch is null) return;
        batch.IsPaused = isPaused;
        downloadStage = to;
    }
}
