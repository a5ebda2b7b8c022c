using KX.Utility;
using Startup;

namespace KX.Core;

/// <summary>Which build of the game this is, and whose.</summary>
internal static class ClientBuild
{
    /// <summary>The kind of resources that it uses. Their folders are named by it, here and on the update server.</summary>
    public const string ResourceKind = UpdateAddresses.UsualKind;

    private const int Unknown = -1;
    private const int DebugChannel = 9999;

    static ClientBuild() => Facade.Over += static () => (Flag, PlatformId, ChannelId, IsUpdatedByKits) = (null, Unknown, Unknown, false);

    /// <summary>Tells special builds apart.</summary>
    public static string? Flag { get; set; }

    /// <summary>The publisher's numbers for this kind of build, see <see cref="KX.Manager.PlatformEnum"/>, and for the shop it came from.</summary>
    public static int PlatformId { get; set; } = Unknown;

    public static int ChannelId { get; set; } = Unknown;

    /// <summary>The publisher's kits update the game, not its own updaters.</summary>
    public static bool IsUpdatedByKits { get; set; }

    public static bool IsForDevelopers => ChannelId is Unknown or DebugChannel || Flag is "_rmpg" or "_test_haiwai";

    /// <summary>Asks the device for both numbers. Only now is it known whether errors are to be reported.</summary>
    public static void AskDevice()
    {
        PlatformId = DeviceInfo.device.PlatformId;
        ChannelId = DeviceInfo.device.ChannelId;
        GameLog.sendToZuvo = !IsForDevelopers;
    }
}
