/*
 * Passes questions and requests from scripts and game code to one IDevice, which starts as a
 * DesktopDevice. A device answers null for a value it does not know. The TryGet methods turn that
 * null into false plus a substitute through the two Answer overloads, while the plain getters
 * return just a value or a substitute. Actions are handed on too, and those that a device does not
 * implement end in the empty defaults of IDevice. OwnAddress does not involve the device: it asks
 * the network adapters itself.
 */
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using KX.Core;
using KX.Manager;
using KX.Utility;

namespace KX.Utility;

/// <summary>Information about the device, for game code and scripts. Values that the device does not know have fixed defaults.</summary>
[Exposed]
public static class DeviceInfo
{
    /// <summary>
    /// Used by OpenAppDetailIntent when the script names no package.
    /// </summary>
    private const string OwnPackage = "com.quorlane.velmora";

    /// <summary>
    /// Read anew on each call, so assigning another device changes the later answers at once.
    /// </summary>
    internal static IDevice device { get; set; } = new DesktopDevice();

    // ---- Information: the Try methods return whether the device knows the value -------------------------------

    [Exposed] public static bool TryGetNotchSize(out int size) => Answer(device.NotchSize, 0, out size);

    /// <summary>
    /// Returns 0 both without a notch and when the size is unknown.
    /// </summary>
    [Exposed] public static int GetNotchSize() => device.NotchSize ?? 0;

    /// <summary>
    /// Unknown gives -1, because 0 is a valid charge: an empty battery yields true and 0.
    /// </summary>
    [Exposed] public static bool TryGetBatteryLife(out float level) => Answer(device.BatteryLevel, -1, out level);

    [Exposed] public static float GetBatteryLife() => device.BatteryLevel ?? -1;

    [Exposed] public static bool TryGetBrightness(out int brightness) => Answer(device.Brightness, -1, out brightness);

    [Exposed] public static int GetBrightness() => device.Brightness ?? -1;

    [Exposed] public static bool TryGetWifiLevel(int numLevels, out int level) => Answer(device.WifiLevel(numLevels), -1, out level);

    [Exposed] public static int GetWifiLevel(int numLevels) => device.WifiLevel(numLevels) ?? -1;

    [Exposed] public static bool TryGetNetLevel(int numLevels, out int level) => Answer(device.NetLevel(numLevels), -1, out level);

    [Exposed] public static int GetNetLevel(int numLevels) => device.NetLevel(numLevels) ?? -1;

    [Exposed] public static bool TryGetNetType(out int type) => Answer(device.NetworkType, -1, out type);

    /// <summary>
    /// Unknown is 0 here but -1 in TryGetNetType, so a 0 from this method may also be a type that
    /// the device reported.
    /// </summary>
    [Exposed] public static int GetNetWorkType() => device.NetworkType ?? 0;

    [Exposed] public static bool TryGetNetName(out string name) => Answer(device.NetworkName, out name);

    [Exposed] public static string GetNewWorkName() => device.NetworkName ?? "";

    [Exposed] public static bool TryGetCpuName(out string cpuName) => Answer(device.CpuName, out cpuName);

    [Exposed] public static string GetCpuName() => device.CpuName ?? "";

    /// <summary>Returns the memory in bytes; 0 when it is unknown, and for all builds but <see cref="PlatformEnum.VANTKIT"/>.</summary>
    [Exposed]
    public static long GetTotalMemory() =>
        ClientBuild.PlatformId == (int)PlatformEnum.VANTKIT ? device.TotalMemory ?? 0 : 0;

    /// <summary>
    /// NaN when unknown. Comparisons such as &lt; and &gt;= with NaN are false, so test with
    /// float.IsNaN.
    /// </summary>
    [Exposed] public static float GetSystemVersion() => device.SystemVersion;

    /// <summary>
    /// A constant, which does not depend on the current device.
    /// </summary>
    [Exposed] public static string GetDeviceVersion() => "Android";

    [Exposed] public static bool IsSimulator() => device.IsSimulator;

    [Exposed] public static bool IsGpsEnabled() => device.IsGpsEnabled;

    [Exposed] public static bool IsLocatePermissionAccess() => device.MayLocate;

    [Exposed] public static bool IsCheckMirrinInstall() => device.IsMirrinInstalled;

    [Exposed] public static int CheckVantkitPermissions() => device.VantkitPermissions;

    /// <summary>
    /// Differs from GetBrightness in the value for unknown: 0 here, -1 there.
    /// </summary>
    [Exposed] public static int getScreenBrightness() => device.Brightness ?? 0;

    [Exposed] public static bool IsAppInstalled(string channel) => false;

    [Exposed] public static string GetAsmRequestJsonData() => "";

    /// <summary>Returns the first IPv4 address of this machine's network adapters; the loopback address when there is no other.</summary>
    internal static string OwnAddress()
    {
        foreach (var adapter in NetworkInterface.GetAllNetworkInterfaces())
        {
            foreach (var unicast in adapter.GetIPProperties().UnicastAddresses)
            {
                // Skips IPv6 and 127.x.x.x addresses; the first address left ends both loops.
                if (unicast.Address.AddressFamily != AddressFamily.InterNetwork || IPAddress.IsLoopback(unicast.Address)) continue;
                GameLog.Log($"GetClientIP : ip.Address.ToString() {unicast.Address}");
                return unicast.Address.ToString();
            }
        }

        return IPAddress.Loopback.ToString();
    }

    // ---- Actions: without effect if the device does not support them ------------------------------------------

    [Exposed] public static bool TrySetBrightness(int brightness) => device.TrySetBrightness(brightness);

    [Exposed] public static bool SetBrightness(int value) => device.TrySetBrightness(value);

    [Exposed] public static void setAppScreenBrightness(int birghtessValue) => device.TrySetBrightness(birghtessValue);

    [Exposed] public static bool StartLocation(long minTime, long minDistance) => device.StartLocation(minTime, minDistance);

    [Exposed] public static void StopLocation() => device.StopLocation();

    [Exposed] public static void SetLocateType(int type) => device.SetLocateType(type);

    /// <summary>
    /// The four texts are not used: the device's OpenGps takes no arguments.
    /// </summary>
    [Exposed] public static void OpenGps(string tipTitle, string tipContent, string cancelTitle, string confirmTitle) => device.OpenGps();

    [Exposed] public static void RequestLocatePermission() => device.RequestLocatePermission();

    [Exposed] public static void CopyTextToClipboard(string text) => device.CopyText(text);

    /// <summary>
    /// Null and "" both open the details of the game itself.
    /// </summary>
    [Exposed] public static void OpenAppDetailIntent(string? pkgName) => device.OpenAppDetails(string.IsNullOrEmpty(pkgName) ? OwnPackage : pkgName);

    /// <summary>Saves an image to the device's photo library.</summary>
    /// <param name="picPath">The image file, or a folder that contains one named <paramref name="picName"/>.</param>
    /// <param name="picName">The file name in the photo library.</param>
    [Exposed]
    public static void SaveScreenShootToLocal(string picPath, string picName)
    {
        string picture = ScriptPath.ToRead(picPath);
        // With the folder "shots" and the name "a.png", the source is shots/a.png and the copy is
        // named a.png. The joined path goes through ToRead again, since it is a new path that the
        // first call has not seen. If picPath is no folder, it is taken as the image file, and
        // picName only names the copy.
        device.SavePicture(Directory.Exists(picture) ? ScriptPath.ToRead(Path.Combine(picture, picName)) : picture, picName);
    }

    [Exposed] public static void RestartApp() => device.Restart();

    [Exposed]
    public static void InstallApk(string apkPath)
    {
        Log.Info($"installapk,path={apkPath}");
        device.InstallPackage(apkPath);
    }

    [Exposed] public static void OnGetVantkitPermissions() => device.RequestVantkitPermissions();

    [Exposed] public static void InitAddObserverNetWork() => device.ObserveNetwork();

    /// <summary>
    /// The struct constraint makes T? a Nullable, which is why strings need the overload below. For
    /// a battery level, null gives false and -1, and 0.5 gives true and 0.5.
    /// </summary>
    private static bool Answer<T>(T? known, T otherwise, out T answer) where T : struct
    {
        answer = known ?? otherwise;
        return known.HasValue;
    }

    private static bool Answer(string? known, out string answer)
    {
        // An empty string from the device still counts as known and returns true; only null
        // returns false.
        answer = known ?? "";
        return known is not null;
    }
}
