using KX.Command;
using KX.Core;

namespace KX.Manager;

/// <summary>Starts the scripts, and enables calls to them. Until then calls return their default, and scripts receive no messages.</summary>
[Exposed]
public class LuaResManager : View
{
    static LuaResManager() => Facade.Over += static () => LuaScriptDestroyed();

    public static bool initialized { get; private set; }

    /// <summary>Starts the scripts, and enables calls to them. Called when the script files are complete and up to date.</summary>
    /// <param name="src">Without effect.</param>
    public static void SignLuaScriptAsInited(object? src = null)
    {
        if (initialized) return;
        Facade.GetManager<LuaManager>().InitStart();
        initialized = true;
    }

    /// <summary>Disables calls to the scripts, and removes their message registrations.</summary>
    /// <param name="src">Without effect.</param>
    public static void LuaScriptDestroyed(object? src = null)
    {
        initialized = false;
        Controller.instance.RemoveCommands(typeof(LuaCommand));
    }
}
