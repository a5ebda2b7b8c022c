namespace Nimbrel.Torrin;

/// <summary>Where the download kit gets its files, where it puts them, and how much of the line it may take.</summary>
public sealed class TorrinConfig
{
    /// <summary>Bytes a second.</summary>
    public int maxDownloadSpeed = 5 * 1024 * 1024;

    public int maxDownTask = 3;
    public string resDir = "";
    public string torrinServerUrl = "";

    /// <summary>What the kit calls this channel of the game.</summary>
    public uint torrinProductId;
}
