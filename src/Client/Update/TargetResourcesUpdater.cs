using System.Collections;

namespace KX.Manager;

/// <summary>Downloads the sub-packages that the installed package lacks, while the game is played.</summary>
[Exposed]
public class TargetResourcesUpdater
{
    public static TargetResourcesUpdater Instance { get; } = new();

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
