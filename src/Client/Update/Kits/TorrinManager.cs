namespace KX.Manager;

/// <summary>The publisher's download kit, as the start drives it. This build has none.</summary>
[Exposed]
public class TorrinManager
{
    public static TorrinManager Instance { get; } = new();

    public void SetProgressValueCallBack(Action<int, int, string> callback)
    {
    }

    public void SetTorrinDownloadCallBack(Action callback)
    {
    }

    public void SetGameDllDownloadCallBack(Action callback)
    {
    }

    public void OnTorrinUpdate()
    {
    }

    public void DoTorrinUpDatePreGame()
    {
    }
}
