namespace KX.Core;

/// <summary>What the game asks of the machine it runs on. The answers given here are those of one that can't tell.</summary>
internal interface IDevice
{
    // ---- Who is it -------------------------------------------------------------------------------------------

    /// <summary>The publisher's number for this kind of build; see <see cref="KX.Manager.PlatformEnum"/>.</summary>
    int PlatformId => -1;

    /// <summary>The publisher's number for the shop it came from.</summary>
    int ChannelId => -1;

    string ModelName => "";

    string? CpuName => null;

    /// <summary>Bytes of memory.</summary>
    long? TotalMemory => null;

    /// <summary>Bytes left on the disk that holds the lasting data.</summary>
    long? FreeStorage => null;

    /// <summary>Number of the system's release; "not a number" where such numbers say nothing about the machine.</summary>
    float SystemVersion => float.NaN;

    bool IsSimulator => false;

    // ---- How is it -------------------------------------------------------------------------------------------

    /// <summary>Pixels of the screen that a camera takes.</summary>
    int? NotchSize => null;

    /// <summary>0 to 1.</summary>
    float? BatteryLevel => null;

    int? Brightness => null;

    int? NetworkType => null;

    string? NetworkName => null;

    int? WifiLevel(int numLevels) => null;

    int? NetLevel(int numLevels) => null;

    bool TrySetBrightness(int brightness) => false;

    /// <summary>Begins to tell the game when the network changes.</summary>
    void ObserveNetwork()
    {
    }

    // ---- Where is it -----------------------------------------------------------------------------------------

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

    // ---- What can it do --------------------------------------------------------------------------------------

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

    /// <summary>Puts a picture among the player's own.</summary>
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
