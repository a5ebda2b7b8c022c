using KX.Command;
using KX.Core;

namespace KX.Manager;

/// <summary>Knows whether the scripts may be called. Until then every call gives its default, and no message reaches them.</summary>
[Exposed]
public class LuaResManager : View
{
    static LuaResManager() => Facade.Over += static () => LuaScriptDestroyed();

    public static bool initialized { get; private set; }

    /// <summary>The scripts are complete and up to date: starts them, and opens the way to them.</summary>
    public static void SignLuaScriptAsInited(object? src = null)
    {
        if (initialized) return;
        Facade.GetManager<LuaManager>().InitStart();
        initialized = true;
    }

    /// <summary>The scripts are gone, and with them their claims to messages.</summary>
    public static void LuaScriptDestroyed(object? src = null)
    {
        initialized = false;
        Controller.instance.RemoveCommands(typeof(LuaCommand));
    }
}
