using KX.Utility;
using Scripting;

namespace KX.SceneEntry;

/// <summary>Checks that the device has the memory and system version that the scripts require. Emulators always pass.</summary>
internal static class DeviceCheck
{
    private const long Megabyte = 1 << 20;

    public static bool Passes()
    {
        // The script returns a list of devices. Its first entry applies to all.
        var limits = AppFacade.luaManager.DoFile("cfg/cfg_call_device") is [LuaTable devices, ..] ? devices.Get<LuaTable>(1) : null;
        int minMemory = limits?.Get("memory", 3072) ?? 3072;
        int minVersion = limits?.Get("systemVersion", 6) ?? 6;
        return DeviceInfo.IsSimulator() || Passes(DeviceInfo.GetTotalMemory(), DeviceInfo.GetSystemVersion(), minMemory, minVersion);
    }

    /// <summary>Whether a device has more memory than required, and at least the required system version. Unknown values (0, NaN) pass.</summary>
    /// <param name="memory">In bytes.</param>
    /// <param name="minMemory">In megabytes.</param>
    internal static bool Passes(long memory, float version, int minMemory, int minVersion)
    {
        long megabytes = memory / Megabyte;
        bool passes = (megabytes < 1 || megabytes > minMemory) && !(version < minVersion);
        if (!passes) GameLog.Log($"curMemory :{megabytes} curVer :{version}");
        return passes;
    }
}
