using KX.Utility;
using Startup;

namespace KX.Core;

/// <summary>The identity of this build: its platform, channel and flag.</summary>
internal static class ClientBuild
{
    /// <summary>The kind of resources of this build, which names their folders here and on the update server.</summary>
    public const string ResourceKind = UpdateAddresses.UsualKind;

    private const int Unknown = -1;
    private const int DebugChannel = 9999;

    static ClientBuild() => Facade.Over += static () => (Flag, PlatformId, ChannelId, IsUpdatedByKits) = (null, Unknown, Unknown, false);

    /// <summary>The flag of a special build, such as one for tests, from its package; null for others.</summary>
    public static string? Flag { get; set; }

    /// <summary>The publisher's id for this kind of build; see <see cref="KX.Manager.PlatformEnum"/>.</summary>
    public static int PlatformId { get; set; } = Unknown;

    /// <summary>The publisher's id for the app store that the build came from.</summary>
    public static int ChannelId { get; set; } = Unknown;

    /// <summary>Whether the publisher's kits update the game, instead of its own updaters.</summary>
    public static bool IsUpdatedByKits { get; set; }

    public static bool IsForDevelopers => ChannelId is Unknown or DebugChannel || Flag is "_rmpg" or "_test_haiwai";

    /// <summary>Reads both ids from the device, and enables error reports to the server unless this is a build for developers.</summary>
    public static void InitializeFromDevice()
    {
        PlatformId = DeviceInfo.device.PlatformId;
        ChannelId = DeviceInfo.device.ChannelId;
        GameLog.sendToZuvo = !IsForDevelopers;
    }
}
