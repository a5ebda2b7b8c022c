using KX.Core;
using KX.Manager;
using KX.Network;

namespace KX;

/// <summary>A facade with the messages that start the game and its scenes, and with the managers that any game needs.</summary>
[Exposed]
public class FrameworkFacade : Facade
{
    [Exposed]
    public FrameworkFacade()
    {
    }

    [Exposed] public static AsyncRequestManager asyncManager => GetManager<AsyncRequestManager>();

    [Exposed] public static NetworkManager netManager => GetManager<NetworkManager>();

    [Exposed] public static InputManager inputManager => GetManager<InputManager>();

    [Exposed] public static SocketManager socketManager => GetManager<SocketManager>();

    [Exposed] public static AreaManager areaManager => GetManager<AreaManager>();

    [Exposed] public static PerformanceManager perfManager => GetManager<PerformanceManager>();

    [Exposed] public static FootstepsManager footstepsManager => GetManager<FootstepsManager>();

    /// <summary>The manager of the SQLite database; null until the scripts add it.</summary>
    [Exposed] public static SQliteManager sqliteManager => GetManager<SQliteManager>();

    /// <summary>Creates the game's managers, once per run.</summary>
    public void StartUp()
    {
        SendMessageCommand("START_UP");
        RemoveCommand("START_UP");
    }

    public void EnterScene() => SendMessageCommand("ENTER_SCENE");

    /// <summary>Asks the scripts to change the scene. Returns whether anything received the message.</summary>
    public bool ChangeScene(string tgtName) => SendMessageCommand("CHANGE_SCENE", tgtName);
}
