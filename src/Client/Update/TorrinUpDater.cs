namespace KX.Manager;

/// <summary>Downloads resources and the game's own code through the download kit.</summary>
public class TorrinUpDater
{
    public static TorrinUpDater Instance { get; } = new();

    public void InitTorrin()
    {
    }

    public void DownloadDllmd5()
    {
    }
}
