namespace KX.Core;

/// <summary>The central access point of the game: it sends messages, and finds the managers by the names of their types.</summary>
[Exposed]
public class Facade
{
    /// <summary>The name of the object with the manager components, which persists across scenes.</summary>
    internal const string ManagerObject = "GameManager";

    private readonly IController controller = Controller.instance;
    private readonly Dictionary<string, object> managerDict = [];
    private GameObject? gameMgrGo;

    /// <summary>The application's facade; null before the first scene has started it, and after the end of the game.</summary>
    [Exposed] public static Facade? instance { get; set; }

    /// <summary>Raised when the game ends. Static state must be reset then, since another game may start in the same process.</summary>
    public static event Action? Over;

    /// <summary>Raised when managers were removed, so that cached references to them are cleared.</summary>
    private static event Action? ManagersRemoved;

    /// <summary>Resets the static state of the game, by raising <see cref="Over"/>, and removes its facade.</summary>
    public static void End()
    {
        Over?.Invoke();
        instance = null;
        ManagersRemoved?.Invoke();
    }

    /// <summary>The object with the manager components, which persists across scenes.</summary>
    public GameObject gameManager
    {
        get
        {
            if (!gameMgrGo) gameMgrGo = GameObject.Find(ManagerObject);
            return gameMgrGo!;
        }
    }

    // ---- Messages --------------------------------------------------------------------------------------------

    [Exposed] public void RegisterCommand(string commandName, Type commandType) => controller.RegisterCommand(commandName, commandType);

    [Exposed] public void RemoveCommand(string commandName) => controller.RemoveCommand(commandName);

    [Exposed] public bool HasCommand(string commandName) => controller.HasCommand(commandName);

    /// <summary>Delivers a message synchronously. Returns whether a command or view is registered for it.</summary>
    [Exposed] public bool SendMessageCommand(string message) => controller.ExecuteCommand(new Message(message));

    [Exposed] public bool SendMessageCommand(string message, object? body) => controller.ExecuteCommand(new Message(message, body));

    /// <summary>Delivers a server packet. Returns whether a command or view is registered for it.</summary>
    /// <param name="pbody">The address of the raw body, which is only valid during the call.</param>
    /// <param name="bodysize">In bytes.</param>
    public virtual bool SendMessageCommand(string message, nint pbody, int bodysize, int cmdid) =>
        controller.ExecuteCommand(new Message(message, bodysize, cmdid, pbody));

    /// <summary>Sends a message from the scripts, which don't receive their own messages.</summary>
    /// <returns>Whether a command or view is registered for it.</returns>
    [Exposed] public bool LuaSendMessageCommand(string message) => LuaSendMessageCommand(message, null);

    /// <inheritdoc cref="LuaSendMessageCommand(string)"/>
    [Exposed]
    public bool LuaSendMessageCommand(string message, object? body) =>
        controller.ExecuteCommand(new Message(message, body) { callFromLua = true });

    /// <summary>Calls a script function with one argument. Does nothing here: the application's facade implements it.</summary>
    public virtual void CallLua<T>(string funcName, T arg1)
    {
    }

    // ---- Managers --------------------------------------------------------------------------------------------

    /// <summary>Registers a manager by the name of its type, unless one of that name is registered already.</summary>
    /// <param name="obj">The manager. Not needed for a component, which is created on <see cref="gameManager"/>.</param>
    [Exposed]
    public void AddManager(Type type, object? obj = null)
    {
        if (managerDict.ContainsKey(type.Name)) return;
        var manager = typeof(Component).IsAssignableFrom(type) ? gameManager.AddComponent(type) : obj;
        if (manager is not null) managerDict[type.Name] = manager;
    }

    /// <summary>Removes a manager, and destroys it if it is a component.</summary>
    [Exposed]
    public void RemoveManager(Type type)
    {
        if (managerDict.Remove(type.Name, out object? manager) && manager is Component component) EngineObject.Destroy(component);
        ManagersRemoved?.Invoke();
    }

    public object? GetManager(string typeName) => managerDict.GetValueOrDefault(typeName);

    /// <summary>Returns the manager of a type or interface; null before the start-up, or when none is registered.</summary>
    public static T GetManager<T>() where T : class
    {
        ref var known = ref ManagerCache<T>.Manager;
        if (known is null or EngineObject { IsDestroyed: true }) known = instance?.Find<T>();
        return known!;
    }

    private T? Find<T>() where T : class =>
        typeof(T).IsInterface ? managerDict.Values.OfType<T>().FirstOrDefault() : (T?)GetManager(typeof(T).Name);

    /// <summary>Caches the manager of each type, since some are requested many times per frame.</summary>
    private static class ManagerCache<T> where T : class
    {
        public static T? Manager;

        static ManagerCache() => ManagersRemoved += static () => Manager = null;
    }
}
