namespace KX.Manager;

/// <summary>What the download of the sub-packages does. The numbers are known to scripts.</summary>
[Exposed]
public enum DownloadStage
{
    NotStart = 1,
    Downloading = 2,
    Pause = 3,
    Applying = 4,
}
