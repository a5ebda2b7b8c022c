using KX.Utility;

namespace KX.Manager;

/// <summary>Downloads resources and the game's own code through the download kit.</summary>
public class TorrinUpDater
{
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
