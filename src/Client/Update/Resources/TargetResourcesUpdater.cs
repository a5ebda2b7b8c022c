using System.Collections;
using KX.Core;
using KX.Utility;
using Velmora.Manager;

namespace KX.Manager;

/// <summary>Knows which resources were downloaded and which came with the package. Nothing downloads any during play yet.</summary>
[Exposed]
public class TargetResourcesUpdater
{
    private const string NextGroupKey = "TargetPackcgeMaxIndex";

    public static TargetResourcesUpdater Instance { get; } = new();

    /// <summary>What was downloaded: for a try-out, for this version, and for all versions; and what came with the package.</summary>
    [Exposed] public TmpResourcesSaveInfo tmpResourcesSaveInfo { get; } = new();

    [Exposed] public OtherResourcesSaveInfo otherResourcesSaveInfo { get; } = new();

    [Exposed] public CommonResourcesSaveInfo commonResourcesSaveInfo { get; } = new();

    [Exposed] public SAResourcesSaveInfo saResourcesSaveInfo { get; } = new();

    [Exposed] public DownloadStage downloadStage { get; private set; } = DownloadStage.NotStart;

    // ---- What a partial package fetches later ----------------------------------------------------------------

    /// <summary>The number of the next group of bundles.</summary>
    public int targetABDownloadIndex { get; set; } = 1;

    public bool isSmallABDownloadFinished { get; set; }

    /// <summary>The list of the groups is there.</summary>
    public bool targetSubpackcageJsonGetDone { get; set; }

    public bool isAvailMemEnoughForTargetABs { get; set; } = true;

    private bool isInit;

    public IEnumerator Init()
    {
        Directory.CreateDirectory($"{Folders.Lasting}/{ClientBuild.ResourceKind}/bundles");
        Directory.CreateDirectory($"{Folders.Lasting}/Common/bundles");
        yield return null;
    }

    /// <summary>Reads the records of what is installed, once a run.</summary>
    public IEnumerator InitTargetResourcesUpdate()
    {
        if (isInit) yield break;
        isInit = true;
        foreach (var record in (ResourcesSaveInfo[])[otherResourcesSaveInfo, saResourcesSaveInfo, commonResourcesSaveInfo, tmpResourcesSaveInfo])
            yield return record.InitLocalInfoDic(true);
    }

    /// <summary>Goes on with the group at which the last run ended.</summary>
    public void TakeUpWhereItWas()
    {
        targetABDownloadIndex = PrefsUtil.GetInt(NextGroupKey, targetABDownloadIndex);
        isSmallABDownloadFinished = UpdaterHandler.UpdaterConfig.Current.smallPkgCount < targetABDownloadIndex;
    }

    /// <summary>Forgets which sub-packages the last package had.</summary>
    public void ResetNewVersionState()
    {
        for (int i = 1; i <= UpdaterHandler.UpdaterConfig.Current.smallPkgCount; i++) File.Delete($"{Folders.Lasting}/res_files_{i}.json");
        PrefsUtil.SetInt(NextGroupKey, 0);
    }

    [Exposed]
    public void StartSmallBundlesDownload()
    {
    }

    [Exposed]
    public void StopSmallBundleDownload()
    {
    }

    public void OnDestroy()
    {
    }
}
