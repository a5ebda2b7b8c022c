using System.Collections;
using KX.Utility;

namespace KX.Manager;

/// <summary>Knows which resources were downloaded and which came with the package. Nothing downloads any during play yet.</summary>
[Exposed]
public class TargetResourcesUpdater
{
    public static TargetResourcesUpdater Instance { get; } = new();

    /// <summary>What was downloaded: for a try-out, for this version, and for all versions; and what came with the package.</summary>
    [Exposed] public TmpResourcesSaveInfo tmpResourcesSaveInfo { get; } = new();

    [Exposed] public OtherResourcesSaveInfo otherResourcesSaveInfo { get; } = new();

    [Exposed] public CommonResourcesSaveInfo commonResourcesSaveInfo { get; } = new();

    [Exposed] public SAResourcesSaveInfo saResourcesSaveInfo { get; } = new();

    [Exposed] public DownloadStage downloadStage { get; private set; } = DownloadStage.NotStart;

    private bool isInit;

    public IEnumerator Init()
    {
        Directory.CreateDirectory($"{Folders.Lasting}/{PUtil.getResourceVersionType()}/bundles");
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

    /// <summary>Forgets which sub-packages the last package had.</summary>
    public void ResetNewVersionState()
    {
        if (!PUtil.isBase) return;
        for (int i = 1; i <= PUtil.smallPkgCount; i++) File.Delete($"{Folders.Lasting}/res_files_{i}.json");
        PrefsUtil.SetInt("TargetPackcgeMaxIndex", 0);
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
