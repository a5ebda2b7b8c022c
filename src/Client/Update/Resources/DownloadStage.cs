namespace KX.Manager;

/// <summary>The state of a resource download. Scripts know the numbers.</summary>
[Exposed]
public enum DownloadStage
{
    NotStart = 1,
    Downloading = 2,
    Pause = 3,
    Applying = 4,
}
