using KX.Const;
using KX.Core;
using KX.Manager;
using Scripting;

namespace KX.Utility;

// Information about the device, the build and the network.
public static partial class PUtil
{
    /// <summary>The cached result of the check for an emulator: 0 or 1; -1 before it.</summary>
    private static int isSimulator = -1;

    // ---- The build -------------------------------------------------------------------------------------------

    [Exposed] public static string? GetTmpFlag() => GameConst.tmpFlag;

    [Exposed] public static bool CheckHaveTmpFlag() => GameConst.tmpFlag is not null;

    [Exposed] public static string GetClientVertion() => Application.Version;

    [Exposed] public static bool isDebugServer() => ClientBuild.IsForDevelopers;

    [Exposed] public static bool HasNewApk() => PackageUpdater.HasNewApk();

    [Exposed] public static string getResourceVersionType() => ClientBuild.ResourceKind;

    /// <summary>Stores the name of the update server's folder from which this installation gets its updates.</summary>
    [Exposed] public static void setResourceVersionType(string versionType) => PrefsUtil.SetString("VersionType_New", versionType);

    /// <summary>Reports at once whether a kind of resources gets updates: true for the installed kind or null.</summary>
    [Exposed]
    public static void CheckResourceTypeNeedUpdate(string? resourceType, Action<bool> callback) =>
        callback(string.IsNullOrEmpty(resourceType) || resourceType == getResourceVersionType());

    /// <summary>Returns the folder of the installed scripts.</summary>
    [Exposed] public static string GetLuaRootPath() => LuaConst.luaScriptDir;

    // ---- Device ----------------------------------------------------------------------------------------------

    [Exposed] public static bool isApplePlatform => OperatingSystem.IsIOS() || OperatingSystem.IsMacOS();

    /// <summary>Returns a random id of this installation. It reveals nothing about the device or its owner.</summary>
    [Exposed] public static string GetDeviceId() => Device.UniqueId;

    /// <summary>Returns whether the game runs in an emulator. Checked only once.</summary>
    [Exposed]
    public static bool chickIsInSimulator()
    {
        if (isSimulator < 0)
        {
            isSimulator = DeviceInfo.IsSimulator() ? 1 : 0;
            GameLog.Log($"{LogTexts.IsSimulator}{isSimulator}");
        }

        return isSimulator == 1;
    }

    [Exposed]
    public static bool isUse32ByteCode()
    {
        bool narrow = nint.Size == 4;
        GameLog.Log(narrow ? LogTexts.Has32Bits : LogTexts.Has64Bits);
        return narrow;
    }

    /// <summary>Returns the first IPv4 address of this machine in a network; the loopback address without a network.</summary>
    [Exposed] public static string GetClientIP() => DeviceInfo.OwnAddress();

    [Exposed] public static void setAppScreenBrightness(int value) => DeviceInfo.setAppScreenBrightness(value);

    [Exposed] public static int getScreenBrightness() => DeviceInfo.getScreenBrightness();

    // ---- Quitting --------------------------------------------------------------------------------------------

    [Exposed] public static void QuitGame() => Application.Quit("a script called QuitGame, as the buttons to quit do");

    /// <summary>Restarts the game at once; the delay is ignored.</summary>
    [Exposed] public static void GameRestart(float delay) => DeviceInfo.RestartApp();

    // ---- Reserved functions ----------------------------------------------------------------------------------

    /// <summary>Does nothing, like SpareFuncB and SpareFuncC. They are reserved for patches that add functions for scripts.</summary>
    [Exposed]
    public static void SpareFuncA()
    {
    }

    [Exposed]
    public static void SpareFuncB(string text, int number)
    {
    }

    [Exposed]
    public static void SpareFuncC(LuaTable table)
    {
    }
}
