using System.Net;
using System.Net.Sockets;
using KX.Utility;

namespace KX.Network;

/// <summary>Measures the way to the server and back with a ping now and then.</summary>
/// <remarks>The game asks for it, and the thread of the network sends it: frames should not wait for that.</remarks>
internal sealed class IcmpNetConnection
{
    private const int MAX_RETRY_TIME = 4;

    private readonly Lock turn = new();
    private PingSocket? echo;
    private uint? answer;
    private bool isAsked;
    private int round, sent;
    private int timeoutCount;
    private volatile bool isRefused;

    /// <summary>Where to; null for nowhere.</summary>
    public string? ipAddr
    {
        get;
        set
        {
            lock (turn)
            {
                field = value;
                (isAsked, answer, round) = (false, null, round + 1);
                echo?.Dispose();
                echo = null;
            }
        }
    }

    /// <summary>The last measurement in milliseconds.</summary>
    public uint rtt { get; private set; }

    /// <summary>Takes a delay as given, and forgets the ping that is on its way.</summary>
    public void ResetPing(uint delay)
    {
        lock (turn) (isAsked, answer, round, rtt) = (false, null, round + 1, delay);
    }

    /// <summary>Looks for the answer to the last ping, and asks for the next one.</summary>
    public void Update()
    {
        lock (turn)
        {
            if (answer is { } milliseconds) (rtt, timeoutCount) = (milliseconds, 0);
            else if (isAsked) TimeOut();
            (isAsked, answer, round) = (ipAddr is not null && !isRefused, null, round + 1);
        }
    }

    /// <summary>Sends the ping that was asked for.</summary>
    public void Send()
    {
        int own;
        lock (turn)
        {
            if (!isAsked || sent == round) return;
            own = sent = round;
        }

        if (ipAddr is { } address) _ = AskAsync(address, own);
    }

    /// <summary>A lost ping says little. After several in a row the delay goes towards the worst.</summary>
    private void TimeOut()
    {
        if (++timeoutCount < MAX_RETRY_TIME) return;
        timeoutCount = 0;
        rtt += (NetworkManager.MAX_NETWORK_DELAY - rtt) / 8;
    }

    private async Task AskAsync(string address, int own)
    {
        try
        {
            var found = echo is { IsOver: false } ? null : await Dns.GetHostAddressesAsync(address).ConfigureAwait(false);
            lock (turn)
            {
                // Another server may be meant by now.
                if (own != round) return;
                if (found is not null) Open(found[0]);
                echo!.SendPing((ushort)own);
            }
        }
        catch (SocketException exception) when (exception.SocketErrorCode == SocketError.AccessDenied)
        {
            isRefused = true;
            GameLog.LogWarning($"The delay to the server is not measured: {exception.Message}");
        }
        catch (Exception exception) when (exception is SocketException or ArgumentException)
        {
            // Nobody answers there, or nobody can.
        }
    }

    private void Open(IPAddress address)
    {
        echo?.Dispose();
        echo = new PingSocket(address, OnReply);
    }

    private void OnReply(ushort number, TimeSpan way)
    {
        lock (turn)
            if (number == (ushort)round) answer = (uint)Math.Min(way.TotalMilliseconds, NetworkManager.MAX_NETWORK_DELAY);
    }
}
