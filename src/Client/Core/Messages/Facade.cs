namespace KX.Core;

/// <summary>What the whole game talks through: it sends messages, and knows the managers by the names of their types.</summary>
[Exposed]
public class Facade
{
    /// <summary>The name of the object that carries the managers and outlives every scene.</summary>
    internal const string ManagerObject = "GameManager";

    private readonly IController controller = Controller.instance;
    private readonly Dictionary<string, object> managerDict = [];
    private GameObject? gameMgrGo;

    /// <summary>The application's facade; null before the first scene has started it.</summary>
    [Exposed] public static Facade? instance { get; set; }

    /// <summary>The game is over. Whoever keeps something of it in a static lets go, since another may begin in the same program.</summary>
    public static event Action? Over;

    /// <summary>Managers have gone, of which those that are no components don't show it themselves.</summary>
    private static event Action? Gone;

    /// <summary>Ends the game for everybody who remembers it.</summary>
    public static void End()
    {
        Over?.Invoke();
        instance = null;
        Gone?.Invoke();
    }

    /// <summary>The object that carries the managers and outlives every scene.</summary>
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

    /// <summary>Delivers a message inside the call. False when nobody wanted it.</summary>
    [Exposed] public bool SendMessageCommand(string message) => controller.ExecuteCommand(new Message(message));

    [Exposed] public bool SendMessageCommand(string message, object? body) => controller.ExecuteCommand(new Message(message, body));

    /// <summary>Delivers the raw body of a server packet, which is only valid during the call.</summary>
    public virtual bool SendMessageCommand(string message, nint pbody, int bodysize, int cmdid) =>
        controller.ExecuteCommand(new Message(message, bodysize, cmdid, pbody));

    /// <summary>Sends for the scripts, which don't get their own messages back.</summary>
    [Exposed] public bool LuaSendMessageCommand(string message) => LuaSendMessageCommand(message, null);

    [Exposed]
    public bool LuaSendMessageCommand(string message, object? body) =>
        controller.ExecuteCommand(new Message(message, body) { callFromLua = true });

    /// <summary>Calls a function of the scripts; the facade of the game knows how.</summary>
    public virtual void CallLua<T>(string funcName, T arg1)
    {
    }

    // ---- Managers --------------------------------------------------------------------------------------------

    /// <summary>Adds a manager under the name of its type. A component is made here; anything else is handed in. The first one stays.</summary>
    [Exposed]
    public void AddManager(Type type, object? obj = null)
    {
        if (managerDict.ContainsKey(type.Name)) return;
        var manager = typeof(Component).IsAssignableFrom(type) ? gameManager.AddComponent(type) : obj;
        if (manager is not null) managerDict[type.Name] = manager;
    }

    /// <summary>Forgets a manager, and destroys it when it is a component.</summary>
    [Exposed]
    public void RemoveManager(Type type)
    {
        if (managerDict.Remove(type.Name, out object? manager) && manager is Component component) EngineObject.Destroy(component);
        Gone?.Invoke();
    }

    public object? GetManager(string typeName) => managerDict.GetValueOrDefault(typeName);

    /// <summary>The manager of a type in the one facade, or the one that an interface stands for; null only before the start-up, or when nobody adds it.</summary>
    public static T GetManager<T>() where T : class
    {
        ref var known = ref ManagerCache<T>.Manager;
        if (known is null or EngineObject { IsDestroyed: true }) known = instance?.Find<T>();
        return known!;
    }

    private T? Find<T>() where T : class =>
        typeof(T).IsInterface ? managerDict.Values.OfType<T>().FirstOrDefault() : (T?)GetManager(typeof(T).Name);

    /// <summary>Keeps the answer for each type, since some are asked for many times a frame.</summary>
    private static class ManagerCache<T> where T : class
    {
        public static T? Manager;

        static ManagerCache() => Gone += static () => Manager = null;
    }
}
