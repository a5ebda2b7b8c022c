using System.Buffers.Binary;
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;

namespace KX.Network;

/// <summary>An ICMP socket that pings one address and measures the round-trip time, without allocations per ping.</summary>
/// <remarks>The ping of .NET starts a system program for every request, unless the user is root.</remarks>
internal sealed class PingSocket : IDisposable
{
    /// <summary>The size in bytes of an echo request: type, code, checksum, id, sequence number, mark, time of sending.</summary>
    private const int MessageSize = 24;
    private const int LongestIpHeader = 60;

    /// <summary>
    /// A random number in each ping, by which the socket recognizes its own replies: a raw socket receives all replies. The id of a ping doesn't
    /// serve for that, since the system overwrites it for datagram sockets.
    /// </summary>
    private readonly long mark = Random.Shared.NextInt64();

    private readonly Socket socket;
    private readonly byte requestType, replyType;
    private readonly Action<ushort, TimeSpan> replied;

    /// <summary>Opens a socket that pings an address, and begins to listen for replies.</summary>
    /// <param name="replied">Called on any thread with the sequence number of a ping and its round-trip time.</param>
    /// <exception cref="SocketException">The address can't be used, or the system does not permit pings.</exception>
    public PingSocket(IPAddress address, Action<ushort, TimeSpan> replied)
    {
        bool isV6 = address.AddressFamily == AddressFamily.InterNetworkV6;
        (requestType, replyType) = isV6 ? ((byte)128, (byte)129) : ((byte)8, (byte)0);
        this.replied = replied;
        socket = Open(address.AddressFamily, isV6 ? ProtocolType.IcmpV6 : ProtocolType.Icmp);
        try
        {
            socket.Connect(address, 0);
        }
        catch (SocketException)
        {
            socket.Dispose();
            throw;
        }

        _ = ListenAsync();
    }

    /// <summary>Whether the socket is closed or has failed, so that no more replies arrive.</summary>
    public bool HasFailed { get; private set; }

    public void SendPing(ushort number)
    {
        Span<byte> message = stackalloc byte[MessageSize];
        message[0] = requestType;
        BinaryPrimitives.WriteUInt16BigEndian(message[6..], number);
        BinaryPrimitives.WriteInt64BigEndian(message[8..], mark);
        BinaryPrimitives.WriteInt64BigEndian(message[16..], Stopwatch.GetTimestamp());
        BinaryPrimitives.WriteUInt16BigEndian(message[2..], ChecksumOf(message));
        socket.Send(message);
    }

    public void Dispose() => socket.Dispose();

    /// <summary>Opens a datagram socket, which most systems permit to all users, or else a raw one, which requires root.</summary>
    private static Socket Open(AddressFamily family, ProtocolType protocol)
    {
        try
        {
            return new Socket(family, SocketType.Dgram, protocol);
        }
        catch (SocketException exception) when (exception.SocketErrorCode == SocketError.AccessDenied)
        {
            return new Socket(family, SocketType.Raw, protocol);
        }
    }

    private static ushort ChecksumOf(ReadOnlySpan<byte> message)
    {
        uint sum = 0;
        for (int i = 0; i < message.Length; i += 2) sum += BinaryPrimitives.ReadUInt16BigEndian(message[i..]);
        sum = (sum & 0xFFFF) + (sum >> 16);
        return (ushort)~(sum + (sum >> 16));
    }

    private async Task ListenAsync()
    {
        Memory<byte> buffer = new byte[LongestIpHeader + MessageSize];
        try
        {
            while (true)
            {
                int size = await socket.ReceiveAsync(buffer).ConfigureAwait(false);
                OnReply(buffer.Span[..size]);
            }
        }
        catch (Exception exception) when (exception is SocketException or ObjectDisposedException)
        {
            HasFailed = true;
        }
    }

    private void OnReply(ReadOnlySpan<byte> message)
    {
        // A raw socket includes the IP header, which starts with its version and length.
        if (message.Length > 0 && message[0] >> 4 == 4) message = message[Math.Min((message[0] & 15) * 4, message.Length)..];
        if (message.Length < MessageSize || message[0] != replyType || BinaryPrimitives.ReadInt64BigEndian(message[8..]) != mark) return;
        replied(BinaryPrimitives.ReadUInt16BigEndian(message[6..]), Stopwatch.GetElapsedTime(BinaryPrimitives.ReadInt64BigEndian(message[16..])));
    }
}
