using KX.Core;
using KX.Manager;
using KX.Network;

namespace KX;

/// <summary>The messages that start the game and its scenes, and the managers of the frame.</summary>
[Exposed]
public class FrameworkFacade : Facade
{
    [Exposed]
    public FrameworkFacade()
    {
    }

    [Exposed] public static AsyncRequestManager asyncManager => Manager<AsyncRequestManager>();

    [Exposed] public static NetworkManager netManager => Manager<NetworkManager>();

    [Exposed] public static InputManager inputManager => Manager<InputManager>();

    [Exposed] public static SocketManager socketManager => Manager<SocketManager>();

    [Exposed] public static AreaManager areaManager => Manager<AreaManager>();

    [Exposed] public static PerformanceManager perfManager => Manager<PerformanceManager>();

    [Exposed] public static FootstepsManager footstepsManager => Manager<FootstepsManager>();

    /// <summary>Null until the scripts add one.</summary>
    [Exposed] public static SQliteManager sqliteManager => Manager<SQliteManager>();

    /// <summary>Brings up all managers, once in a run.</summary>
    public void StartUp()
    {
        SendMessageCommand("START_UP");
        RemoveCommand("START_UP");
    }

    public void EnterScene() => SendMessageCommand("ENTER_SCENE");

    /// <summary>Asks the scripts to go to another scene. False when they don't listen.</summary>
    public bool ChangeScene(string tgtName) => SendMessageCommand("CHANGE_SCENE", tgtName);

    /// <summary>A manager of the one facade; null only before the start-up, or when nobody adds it.</summary>
    protected static T Manager<T>() where T : class
    {
        ref var known = ref Known<T>.Manager;
        if (known is null or EngineObject { IsDestroyed: true }) known = instance?.GetManager<T>();
        return known!;
    }

    /// <summary>Keeps the answer for each type, since some are asked for many times a frame.</summary>
    private static class Known<T> where T : class
    {
        public static T? Manager;
    }
}
