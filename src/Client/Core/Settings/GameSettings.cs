using KX.Manager;
using Scripting;

namespace KX.Core;

/// <summary>The two settings tables of the scripts; null before they run.</summary>
internal static class GameSettings
{
    private static LuaTable? ofPlayer;
    private static LuaTable? ofClient;

    /// <summary>The scripts' table with the player's settings, "kx.settings"; null before the scripts run.</summary>
    public static LuaTable? OfPlayer => Table(ref ofPlayer, "kx.settings");

    /// <summary>The scripts' table with the client's configuration, "kx.configs"; null before the scripts run.</summary>
    public static LuaTable? OfClient => Table(ref ofClient, "kx.configs");

    private static LuaTable? Table(ref LuaTable? known, string path)
    {
        if (known is not { IsAlive: true }) known = Facade.GetManager<LuaManager>().OrNull()?.GetLuaTable(path);
        return known;
    }
}
