namespace Nimbrel.Torrin;

/// <summary>The server, folder and bandwidth limits of the download kit.</summary>
public sealed class TorrinConfig
{
    /// <summary>In bytes per second.</summary>
    public int maxDownloadSpeed = 5 * 1024 * 1024;

    public int maxDownTask = 3;

    /// <summary>The maximum number of connections for each download. Only stored.</summary>
    public int maxDownloadsPerTask = 3;

    public string resDir = "";
    public string torrinServerUrl = "";

    /// <summary>The download kit's id for this distribution channel of the game.</summary>
    public uint torrinProductId;

    /// <summary>The publisher's id for the game.</summary>
    public int torrinGameId;

    public TorrinUpdateType torrinUpdateType = TorrinUpdateType.Res4SurgelApp;

    // The update kit's id for this distribution channel.
    public uint surgelProductId;
    // The installed versions of the program and the resources.
    public string surgelAppVersion = "";
    public string surgelResVersion = "";
}

public enum TorrinUpdateType
{
    /// <summary>The resources of a game whose program is updated by the update kit.</summary>
    Res4SurgelApp = 1,
}
