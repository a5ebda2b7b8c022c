namespace Nimbrel.Torrin;

/// <summary>Where the download kit gets its files, where it puts them, and how much of the line it may take.</summary>
public sealed class TorrinConfig
{
    /// <summary>Bytes a second.</summary>
    public int maxDownloadSpeed = 5 * 1024 * 1024;

    public int maxDownTask = 3;

    /// <summary>How many connections one of them may take.</summary>
    public int maxDownloadsPerTask = 3;

    public string resDir = "";
    public string torrinServerUrl = "";

    /// <summary>What the kit calls this channel of the game.</summary>
    public uint torrinProductId;

    /// <summary>What the publisher calls the game.</summary>
    public int torrinGameId;

    public TorrinUpdateType torrinUpdateType = TorrinUpdateType.Res4SurgelApp;

    // What the update kit calls the same channel, and what it has brought.
    public uint surgelProductId;
    public string surgelAppVersion = "";
    public string surgelResVersion = "";
}

public enum TorrinUpdateType
{
    /// <summary>Resources for a program that the update kit brings.</summary>
    Res4SurgelApp = 1,
}
