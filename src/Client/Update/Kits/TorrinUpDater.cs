using KX.Utility;

namespace KX.Manager;

/// <summary>What the game asks of the download kit. This build has none, so nothing is downloaded.</summary>
public class TorrinUpDater
{
    /// <summary>The configuration that the kit fetches before everything else, below the folder for lasting data.</summary>
    public const string gameConfigPath = "STAB/STAB.json";

    /// <summary>What the kit calls this channel, and where it asks.</summary>
    public static uint torrinChannelId;
    public static string torrinServerUrl = "";

    public static TorrinUpDater Instance { get; } = new();

    /// <summary>The folder of the resources that this player gets.</summary>
    public string GetGrayName() => PrefsUtil.GetString("VersionType", "STAB");

    public void InitTorrin()
    {
    }

    public void DownloadDllmd5()
    {
    }
}
