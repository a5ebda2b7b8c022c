using KX.Manager;
using Scripting;

namespace KX.Core;

/// <summary>The two settings tables of the scripts; null before they run.</summary>
internal static class GameSettings
{
    private static LuaTable? ofPlayer;
    private static LuaTable? ofClient;

    /// <summary>The player's choices: "kx.settings".</summary>
    public static LuaTable? OfPlayer => Table(ref ofPlayer, "kx.settings");

    /// <summary>The client's configuration: "kx.configs".</summary>
    public static LuaTable? OfClient => Table(ref ofClient, "kx.configs");

    private static LuaTable? Table(ref LuaTable? known, string path)
    {
        if (known is not { IsAlive: true }) known = Facade.GetManager<LuaManager>().OrNull()?.GetLuaTable(path);
        return known;
    }
}
