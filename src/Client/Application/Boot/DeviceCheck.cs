using KX.Utility;
using Scripting;

namespace KX.SceneEntry;

/// <summary>Turns away machines that the game would run badly on. The scripts say where the line is.</summary>
internal static class DeviceCheck
{
    private const long Megabyte = 1 << 20;

    public static bool Passes()
    {
        // A list of devices, of which the first stands for all.
        var limits = AppFacade.luaManager.DoFile("cfg/cfg_call_device") is [LuaTable devices, ..] ? devices.Get<LuaTable>(1) : null;
        int leastMemory = limits?.Get("memory", 3072) ?? 3072;
        int leastVersion = limits?.Get("systemVersion", 6) ?? 6;
        return DeviceInfo.IsSimulator() || Passes(DeviceInfo.GetTotalMemory(), DeviceInfo.GetSystemVersion(), leastMemory, leastVersion);
    }

    /// <summary>Memory in bytes must be above the limit in megabytes; where the machine can't tell, it passes.</summary>
    internal static bool Passes(long memory, float version, int leastMemory, int leastVersion)
    {
        long megabytes = memory / Megabyte;
        bool passes = (megabytes < 1 || megabytes > leastMemory) && !(version < leastVersion);
        if (!passes) GameLog.Log($"curMemory :{megabytes} curVer :{version}");
        return passes;
    }
}
