using System.Net.NetworkInformation;

namespace Engine.Platform;

/// <summary>What is known of the way to the network.</summary>
public static class Network
{
    private static Reachability found = Look();
    private static Reachability? told;

    static Network() => NetworkChange.NetworkAddressChanged += static (_, _) => found = Look();

    /// <summary>The way as it is now; cheap enough to ask in every frame.</summary>
    public static Reachability Reachability => told ?? found;

    /// <summary>Answers this from now on, whatever the system says; null asks the system again.</summary>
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
