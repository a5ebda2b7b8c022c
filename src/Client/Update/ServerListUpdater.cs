using System.Collections;

namespace KX.Manager;

/// <summary>Keeps the list of game servers for the login screen.</summary>
[Exposed]
public class ServerListUpdater
{
    public static ServerListUpdater instance { get; } = new();

    public IUpdaterHandler updaterHandler { get; set; } = null!;

    public IEnumerator Initialize()
    {
        yield break;
    }
}
