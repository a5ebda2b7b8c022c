using System.Net.NetworkInformation;
using KX.Utility;

namespace KX.Network;

/// <summary>Measures the way to the server and back with a ping now and then.</summary>
/// <remarks>The game asks for it, and the thread of the network sends it: frames should not wait for that.</remarks>
internal sealed class IcmpNetConnection
{
    private const int MAX_RETRY_TIME = 4;
    private const int Patience = 5000;

    private readonly Lock turn = new();
    private uint? answer;
    private bool isAsked;
    private int round, sent;
    private int timeoutCount;
    private volatile bool isRefused;

    /// <summary>Where to; null for nowhere.</summary>
    public string? ipAddr { get; set; }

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

        if (ipAddr is { } address) _ = PingAsync(address, own);
    }

    /// <summary>A lost ping says little. After several in a row the delay goes towards the worst.</summary>
    private void TimeOut()
    {
        if (++timeoutCount < MAX_RETRY_TIME) return;
        timeoutCount = 0;
        rtt += (NetworkManager.MAX_NETWORK_DELAY - rtt) / 8;
    }

    private async Task PingAsync(string address, int own)
    {
        try
        {
            using var sender = new Ping();
            var reply = await sender.SendPingAsync(address, Patience).ConfigureAwait(false);
            if (reply.Status != IPStatus.Success) return;
            lock (turn)
                if (own == round) answer = (uint)reply.RoundtripTime;
        }
        catch (Exception exception) when (exception is PingException or ArgumentException)
        {
            // Nobody answers there, or nobody can.
        }
        catch (PlatformNotSupportedException exception)
        {
            isRefused = true;
            GameLog.LogWarning($"The delay to the server is not measured: {exception.Message}");
        }
    }
}
