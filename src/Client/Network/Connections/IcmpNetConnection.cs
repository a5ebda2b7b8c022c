using System.Net.NetworkInformation;
using KX.Utility;

namespace KX.Network;

/// <summary>Measures the way to the server and back with a ping now and then.</summary>
internal sealed class IcmpNetConnection
{
    private const int MAX_RETRY_TIME = 4;
    private const int Patience = 5000;

    private Task<uint?>? ping;
    private int timeoutCount;
    private bool isRefused;

    /// <summary>Where to; null for nowhere.</summary>
    public string? ipAddr { get; set; }

    /// <summary>The last measurement in milliseconds.</summary>
    public uint rtt { get; private set; }

    /// <summary>Takes a delay as given, and forgets the ping that is on its way.</summary>
    public void ResetPing(uint delay) => (ping, rtt) = (null, delay);

    /// <summary>Looks for the answer to the last ping, and sends the next one.</summary>
    public void Update()
    {
        if (ping is { IsCompleted: true, Result: { } milliseconds }) (rtt, timeoutCount) = (milliseconds, 0);
        else if (ping is not null) TimeOut();
        ping = ipAddr is null || isRefused ? null : PingAsync(ipAddr);
    }

    /// <summary>A lost ping says little. After several in a row the delay goes towards the worst.</summary>
    private void TimeOut()
    {
        if (++timeoutCount < MAX_RETRY_TIME) return;
        timeoutCount = 0;
        rtt += (NetworkManager.MAX_NETWORK_DELAY - rtt) / 8;
    }

    private async Task<uint?> PingAsync(string address)
    {
        try
        {
            using var sender = new Ping();
            var reply = await sender.SendPingAsync(address, Patience).ConfigureAwait(false);
            return reply.Status == IPStatus.Success ? (uint)reply.RoundtripTime : null;
        }
        catch (Exception exception) when (exception is PingException or ArgumentException)
        {
            // Nobody answers there, or nobody can.
            return null;
        }
        catch (PlatformNotSupportedException exception)
        {
            isRefused = true;
            GameLog.LogWarning($"The delay to the server is not measured: {exception.Message}");
            return null;
        }
    }
}
