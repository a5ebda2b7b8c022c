using KX.Const;
using KX.Core;
using KX.Manager;
using Scripting;

namespace KX.Utility;

// What machine, what build and what network this is.
public static partial class PUtil
{
    /// <summary>-1 until the device was asked.</summary>
    private static int isSimulator = -1;

    // ---- The build -------------------------------------------------------------------------------------------

    [Exposed] public static string? GetTmpFlag() => GameConst.tmpFlag;

    [Exposed] public static bool CheckHaveTmpFlag() => GameConst.tmpFlag is not null;

    [Exposed] public static string GetClientVertion() => Application.Version;

    [Exposed] public static bool isDebugServer() => ClientBuild.IsForDevelopers;

    [Exposed] public static bool HasNewApk() => PackageUpdater.HasNewApk();

    [Exposed] public static string getResourceVersionType() => ClientBuild.ResourceKind;

    /// <summary>Remembers a wish that nothing follows yet: there is one kind of resources.</summary>
    [Exposed] public static void setResourceVersionType(string versionType) => PrefsUtil.SetString("VersionType_New", versionType);

    /// <summary>Tells at once whether resources of a kind are ones that get updates.</summary>
    [Exposed]
    public static void CheckResourceTypeNeedUpdate(string? resourceType, Action<bool> callback) =>
        callback(string.IsNullOrEmpty(resourceType) || resourceType == getResourceVersionType());

    /// <summary>The folder of the scripts.</summary>
    [Exposed] public static string GetLuaRootPath() => LuaConst.luaScriptDir;

    // ---- The machine -----------------------------------------------------------------------------------------

    [Exposed] public static bool isApplePlatform => OperatingSystem.IsIOS() || OperatingSystem.IsMacOS();

    /// <summary>Stands for this installation; it says nothing about the machine or its owner.</summary>
    [Exposed] public static string GetDeviceId() => Device.UniqueId;

    /// <summary>Whether the machine only pretends to be one. Asked once.</summary>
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

    /// <summary>The first address of this machine in a network, or else the one that leads back to itself.</summary>
    [Exposed] public static string GetClientIP() => DeviceInfo.OwnAddress();

    [Exposed] public static void setAppScreenBrightness(int value) => DeviceInfo.setAppScreenBrightness(value);

    [Exposed] public static int getScreenBrightness() => DeviceInfo.getScreenBrightness();

    // ---- The end ---------------------------------------------------------------------------------------------

    [Exposed] public static void QuitGame() => Application.Quit();

    /// <summary>Ends the game and starts it anew, at once whatever the delay says.</summary>
    [Exposed] public static void GameRestart(float delay) => DeviceInfo.RestartApp();

    // ---- Room for later --------------------------------------------------------------------------------------

    /// <summary>Does nothing, like the next two, until a patch gives it something to do that scripts can then call.</summary>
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
