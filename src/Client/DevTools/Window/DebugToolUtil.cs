using KX.Core;
using KX.Manager;
using Scripting;

namespace KX.DevTools;

/// <summary>Helpers for the developers' window: format sizes, control the memory and the garbage collector of Lua, and run Lua code.</summary>
public static class DebugToolUtil
{
    private const int Unit = 1024;
    private const int ProbeValue = 200;

    private static readonly string[] units = ["KB", "MB", "GB", "TB"];

    private static LuaManager? scripts => Facade.GetManager<LuaManager>();

    // ---- Sizes -----------------------------------------------------------------------------------------------

    public static float ToMB(long size) => size / (float)(Unit * Unit);

    /// <summary>Formats a number of bytes with a suitable unit. Differences may be negative.</summary>
    public static string GetSizeString(long size)
    {
        if (Math.Abs(size) < Unit) return $"{size} Bytes";
        int unit = 0;
        float shown = size / (float)Unit;
        for (long rest = Math.Abs(size) / Unit; rest >= Unit && unit < units.Length - 1; rest /= Unit)
        {
            shown /= Unit;
            unit++;
        }

        return $"{shown:0.00} {units[unit]}";
    }

    // ---- The scripts -----------------------------------------------------------------------------------------

    public static int luaGCPause { get => ReadCollectorSetting(CollectorAction.SetPause); set => Collect(CollectorAction.SetPause, value); }

    public static int luaGCStepmul { get => ReadCollectorSetting(CollectorAction.SetStepMultiplier); set => Collect(CollectorAction.SetStepMultiplier, value); }

    public static float GetLuaMemoryMB() => Collect(CollectorAction.Count) / (float)Unit;

    public static void LuaGC() => Collect(CollectorAction.Collect);

    /// <summary>Returns the number of C# objects that scripts refer to.</summary>
    public static int GetLuaTotalObjectCount() => scripts.OrNull()?.Objects.Held.Count ?? 0;

    /// <summary>Returns the number of destroyed C# objects that scripts still refer to, which keeps them in memory.</summary>
    public static int GetLuaDestroyedObjectCount() => scripts.OrNull()?.Objects.Held.Keys.Count(static held => held is EngineObject { IsDestroyed: true }) ?? 0;

    /// <summary>
    /// Runs Lua code and returns its results; null after an error, which is logged. If the code is an expression, returns its value.
    /// </summary>
    public static object?[]? LuaDoString(string chunk)
    {
        if (scripts.OrNull() is not { } manager) return null;
        using var load = manager.GetFunction("load");
        using var expression = load?.Call<LuaFunction>($"return {chunk}");
        return manager.DoString(expression is null ? chunk : $"return {chunk}");
    }

    private static int Collect(CollectorAction action, int value = 0) => scripts.OrNull()?.LuaGC((int)action, value) ?? 0;

    /// <summary>Returns a setting of Lua's garbage collector. Lua returns it only when setting a new value, so it is changed and restored.</summary>
    private static int ReadCollectorSetting(CollectorAction setting)
    {
        int value = Collect(setting, ProbeValue);
        Collect(setting, value);
        return value;
    }
}
