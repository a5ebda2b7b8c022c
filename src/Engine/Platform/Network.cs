using System.Net.NetworkInformation;

namespace Engine.Platform;

/// <summary>The type of the machine's network connection.</summary>
public static class Network
{
    private static Reachability found = Look();
    private static Reachability? told;

    static Network() => NetworkChange.NetworkAddressChanged += static (_, _) => found = Look();

    /// <summary>The current connection type. Cheap enough to read in every frame: it is only detected when a connection changes.</summary>
    public static Reachability Reachability => told ?? found;

    /// <summary>Overrides the detected connection type; null ends that.</summary>
    public static void Pretend(Reachability? reachability) => told = reachability;

    private static Reachability Look()
    {
        var best = Reachability.None;
        foreach (var way in NetworkInterface.GetAllNetworkInterfaces())
        {
            if (way.OperationalStatus is not (OperationalStatus.Up or OperationalStatus.Unknown)) continue;
            if (way.NetworkInterfaceType == NetworkInterfaceType.Loopback || way.GetIPProperties().UnicastAddresses.Count == 0) continue;
            bool isMobile = way.NetworkInterfaceType is NetworkInterfaceType.Wwanpp or NetworkInterfaceType.Wwanpp2 or NetworkInterfaceType.Wman;
            if (!isMobile) return Reachability.Local;
            best = Reachability.Mobile;
        }

        return best;
    }
}
