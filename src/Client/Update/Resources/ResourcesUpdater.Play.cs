using System.Collections;
using KX.Core;

namespace KX.Manager;

// Patches that come during play. Scripts begin them, and can hold them up.
public partial class ResourcesUpdater
{
    private const double Megabyte = 1024 * 1024;

    private Action<List<ResPatchInfo>, PatchType>? afterDownload;
    private Action? inGameAfterApply;

    /// <summary>Megabytes that the extra patches still have to bring.</summary>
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

    /// <summary>What is on its way arrives, but nothing else is begun.</summary>
    [Exposed] public void InGameStopDownPatch() => Pause(true, DownloadStage.Downloading, DownloadStage.Pause);

    [Exposed] public void InGameContinueDownPatch() => Pause(false, DownloadStage.Pause, DownloadStage.Downloading);

    [Exposed]
    public void InGameOverDownPatch(List<ResPatchInfo> pathList, PatchType patchType)
    {
        inGameAfterApply = patchType == PatchType.Ex ? InGameOverApplyExPatch : null;
        Run(ApplyPatchFile(pathList));
    }

    /// <summary>After the extra patches come those for later.</summary>
    [Exposed]
    public void InGameOverApplyExPatch()
    {
        if (preloadPatchList.Count > 0) InGameStartDownPatch(preloadPatchList, PatchType.Pre);
    }

    /// <summary>Without a meaning any more: it is known from the start which files are there.</summary>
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
