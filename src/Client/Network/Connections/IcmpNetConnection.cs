using System.Net;
using System.Net.Sockets;
using KX.Utility;

namespace KX.Network;

/// <summary>Measures the round-trip time to the server with periodic pings.</summary>
/// <remarks>The main thread requests a ping and the network thread sends it, so that no frame waits for the socket.</remarks>
internal sealed class IcmpNetConnection
{
    private const int MAX_RETRY_TIME = 4;

    private readonly Lock gate = new();
    private PingSocket? echo;
    private uint? reply;
    private bool isRequested;
    private int round, sent;
    private int timeoutCount;
    private volatile bool isForbidden;

    /// <summary>The address of the server; null to send no pings. Setting it cancels a pending ping.</summary>
    public string? ipAddr
    {
        get;
        set
        {
            lock (gate)
            {
                field = value;
                (isRequested, reply, round) = (false, null, round + 1);
                echo?.Dispose();
                echo = null;
            }
        }
    }

    /// <summary>The round-trip time in milliseconds: measured, or set by <see cref="ResetPing"/>. Increased after several lost pings.</summary>
    public uint rtt { get; private set; }

    /// <summary>Sets the round-trip time, and ignores the reply to a pending ping.</summary>
    public void ResetPing(uint delay)
    {
        lock (gate) (isRequested, reply, round, rtt) = (false, null, round + 1, delay);
    }

    /// <summary>Reads the reply to the last ping, or counts it as lost, and requests the next one. Called by the main thread.</summary>
    public void Update()
    {
        lock (gate)
        {
            if (reply is { } milliseconds) (rtt, timeoutCount) = (milliseconds, 0);
            else if (isRequested) CountLostPing();
            (isRequested, reply, round) = (ipAddr is not null && !isForbidden, null, round + 1);
        }
    }

    /// <summary>Sends the requested ping, if there is one. Called by the network thread.</summary>
    public void Send()
    {
        int own;
        lock (gate)
        {
            if (!isRequested || sent == round) return;
            own = sent = round;
        }

        if (ipAddr is { } address) _ = PingAsync(address, own);
    }

    /// <summary>Counts a lost ping. The fourth in a row moves the round-trip time towards its maximum, and the count restarts.</summary>
    private void CountLostPing()
    {
        if (++timeoutCount < MAX_RETRY_TIME) return;
        timeoutCount = 0;
        rtt += (NetworkManager.MAX_NETWORK_DELAY - rtt) / 8;
    }

    private async Task PingAsync(string address, int own)
    {
        try
        {
            var found = echo is { HasFailed: false } ? null : await Dns.GetHostAddressesAsync(address).ConfigureAwait(false);
            lock (gate)
            {
                // Meanwhile the address may have changed.
                if (own != round) return;
                if (found is not null) Open(found[0]);
                echo!.SendPing((ushort)own);
            }
        }
        catch (SocketException exception) when (exception.SocketErrorCode == SocketError.AccessDenied)
        {
            isForbidden = true;
            GameLog.LogWarning($"The round-trip time to the server can't be measured: {exception.Message}");
        }
        catch (Exception exception) when (exception is SocketException or ArgumentException)
        {
            // The address can't be resolved or reached, which counts as a lost ping.
        }
    }

    private void Open(IPAddress address)
    {
        echo?.Dispose();
        echo = new PingSocket(address, OnReply);
    }

    private void OnReply(ushort number, TimeSpan roundTripTime)
    {
        lock (gate)
            if (number == (ushort)round) reply = (uint)Math.Min(roundTripTime.TotalMilliseconds, NetworkManager.MAX_NETWORK_DELAY);
    }
}
