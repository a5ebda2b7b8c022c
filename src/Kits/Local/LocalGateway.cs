using System.Collections.Concurrent;

namespace Nimbrel.Local;

/// <summary>A local gateway that echoes each message.</summary>
/// <param name="notify">Calls a method of the game's connection, with these arguments, when the game next updates the kit.</param>
internal sealed class LocalGateway(Action<string, object[]> notify)
{
    private const int DataReceived = 1001, UdpDataReceived = 1002;

    private readonly ConcurrentQueue<byte[]> data = [], udpData = [];
    private int pings;

    public bool IsConnected { get; private set; }

    public int Connect(string answer)
    {
        IsConnected = true;
        notify(answer, [Success()]);
        return (int)ErrorCode.Success;
    }

    public int Disconnect()
    {
        if (!IsConnected) return (int)ErrorCode.NoConnection;
        IsConnected = false;
        notify("OnDisconnectProc", [Success()]);
        return (int)ErrorCode.Success;
    }

    public bool Write(ReadOnlySpan<byte> message, bool isUdp)
    {
        if (!IsConnected) return false;
        (isUdp ? udpData : data).Enqueue(message.ToArray());
        notify("PerformVoidMethodWithId", [isUdp ? UdpDataReceived : DataReceived]);
        return true;
    }

    /// <summary>Reads the next echoed message. Returns false if there is none, or if the buffer is too short: then it stays in the queue.</summary>
    public bool Read(Span<byte> buffer, out int length, bool isUdp)
    {
        length = 0;
        var queue = isUdp ? udpData : data;
        if (!queue.TryPeek(out byte[]? message) || message.Length > buffer.Length) return false;
        queue.TryDequeue(out _);
        message.CopyTo(buffer);
        length = message.Length;
        return true;
    }

    public void Ping() => notify("OnPingProc", [$"{++pings};0"]);

    private static byte[] Success()
    {
        new ConnectorResult().Encode(out byte[]? bytes);
        return bytes!;
    }
}
