namespace KX.Core;

/// <summary>The hardware and operating system that the game runs on. The defaults stand for "unknown" or "not supported".</summary>
internal interface IDevice
{
    // ---- Identity --------------------------------------------------------------------------------------------

    /// <summary>The publisher's id for this kind of build; see <see cref="KX.Manager.PlatformEnum"/>.</summary>
    int PlatformId => -1;

    /// <summary>The publisher's id for the app store that the build came from.</summary>
    int ChannelId => -1;

    string ModelName => "";

    string? CpuName => null;

    /// <summary>The size of the memory in bytes.</summary>
    long? TotalMemory => null;

    /// <summary>Free bytes on the disk that holds the persistent data.</summary>
    long? FreeStorage => null;

    /// <summary>The version of the operating system; NaN when it is unknown.</summary>
    float SystemVersion => float.NaN;

    bool IsSimulator => false;

    // ---- State -----------------------------------------------------------------------------------------------

    /// <summary>The height of the camera notch in pixels; null if unknown or without a notch.</summary>
    int? NotchSize => null;

    /// <summary>The charge of the battery, 0 to 1; null if unknown or without a battery.</summary>
    float? BatteryLevel => null;

    int? Brightness => null;

    int? NetworkType => null;

    string? NetworkName => null;

    int? WifiLevel(int numLevels) => null;

    int? NetLevel(int numLevels) => null;

    bool TrySetBrightness(int brightness) => false;

    /// <summary>Asks the device to notify the game whenever its network connection changes.</summary>
    void ObserveNetwork()
    {
    }

    // ---- Location --------------------------------------------------------------------------------------------

    bool IsGpsEnabled => false;

    bool MayLocate => false;

    bool StartLocation(long minTime, long minDistance) => false;

    void StopLocation()
    {
    }

    void SetLocateType(int type)
    {
    }

    void OpenGps()
    {
    }

    void RequestLocatePermission()
    {
    }

    // ---- Actions ---------------------------------------------------------------------------------------------

    bool IsMirrinInstalled => false;

    int VantkitPermissions => 0;

    void RequestVantkitPermissions()
    {
    }

    void CopyText(string text)
    {
    }

    void OpenAppDetails(string package)
    {
    }

    /// <summary>Copies an image file to the user's photo library.</summary>
    /// <param name="path">The path of the image file.</param>
    /// <param name="name">The file name of the copy.</param>
    void SavePicture(string path, string name)
    {
    }

    void InstallPackage(string path)
    {
    }

    void Restart()
    {
    }
}
