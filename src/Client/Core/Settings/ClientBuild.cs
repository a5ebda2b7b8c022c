using KX.Utility;
using Startup;

namespace KX.Core;

/// <summary>The identity of this build: the publisher's ids for its platform and app store, and the flag of special builds.</summary>
internal static class ClientBuild
{
    /// <summary>The name of the local folder for downloaded resources, and by default also of their folder on the update server.</summary>
    public const string ResourceKind = UpdateAddresses.UsualKind;

    private const int Unknown = -1;
    private const int DebugChannel = 9999;

    static ClientBuild() => Facade.Over += static () => (Flag, PlatformId, ChannelId, IsUpdatedByKits) = (null, Unknown, Unknown, false);

    /// <summary>The flag in the package's version file. It marks special builds, such as those for tests; null or empty in others.</summary>
    public static string? Flag { get; set; }

    /// <summary>The publisher's id for this kind of build, see <see cref="KX.Manager.PlatformEnum"/>; -1 until it is read from the device.</summary>
    public static int PlatformId { get; set; } = Unknown;

    /// <summary>The publisher's id for the app store that the build came from.</summary>
    public static int ChannelId { get; set; } = Unknown;

    /// <summary>Whether the publisher's kits update the game, instead of its own updaters.</summary>
    public static bool IsUpdatedByKits { get; set; }

    public static bool IsForDevelopers => ChannelId is Unknown or DebugChannel || Flag is "_rmpg" or "_test_haiwai";

    /// <summary>Reads the platform and channel ids from the device. Turns error reports to the server on, or off in builds for developers.</summary>
    public static void InitializeFromDevice()
    {
        PlatformId = DeviceInfo.device.PlatformId;
        ChannelId = DeviceInfo.device.ChannelId;
        GameLog.sendToZuvo = !IsForDevelopers;
    }
}
