using System.Collections;

namespace KX.Manager;

/// <summary>Downloads the sub-packages that the installed package lacks, while the game is played.</summary>
[Exposed]
public class TargetResourcesUpdater
{
    public static TargetResourcesUpdater Instance { get; } = new();

    /// <summary>What was downloaded: for a try-out, for this version, and for all versions.</summary>
    public ResourcesSaveInfo tmpResourcesSaveInfo { get; } = new();
    public ResourcesSaveInfo otherResourcesSaveInfo { get; } = new();
    public ResourcesSaveInfo commonResourcesSaveInfo { get; } = new();

    public DownloadStage downloadStage { get; private set; } = DownloadStage.NotStart;

    public IEnumerator Init()
    {
        yield break;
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
