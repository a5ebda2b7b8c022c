using System.Buffers.Binary;
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;

namespace KX.Network;

/// <summary>Asks a machine for echoes and tells how long they take, all over one socket and without allocating.</summary>
/// <remarks>The ping of .NET starts a program of the system for every question, unless the player is root.</remarks>
internal sealed class PingSocket : IDisposable
{
    /// <summary>Kind, code, checksum, id and number, and then whose it is and when it was sent: the answer brings all that back.</summary>
    private const int MessageSize = 24;
    private const int LongestIpHeader = 60;

    /// <summary>Root's socket also hears the answers to others. The id can't tell them apart: for everybody else's socket the system writes its own.</summary>
    private readonly long mark = Random.Shared.NextInt64();

    private readonly Socket socket;
    private readonly byte question, answer;
    private readonly Action<ushort, TimeSpan> answered;

    /// <summary>Throws a <see cref="SocketException"/> when nothing can be asked there, or the system lets the player ask nobody.</summary>
    /// <param name="answered">Takes the number of a question and how long its answer took, on any thread.</param>
    public PingSocket(IPAddress address, Action<ushort, TimeSpan> answered)
    {
        bool isV6 = address.AddressFamily == AddressFamily.InterNetworkV6;
        (question, answer) = isV6 ? ((byte)128, (byte)129) : ((byte)8, (byte)0);
        this.answered = answered;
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

    /// <summary>Something has gone wrong, and no answers come any more.</summary>
    public bool IsOver { get; private set; }

    public void SendPing(ushort number)
    {
        Span<byte> message = stackalloc byte[MessageSize];
        message[0] = question;
        BinaryPrimitives.WriteUInt16BigEndian(message[6..], number);
        BinaryPrimitives.WriteInt64BigEndian(message[8..], mark);
        BinaryPrimitives.WriteInt64BigEndian(message[16..], Stopwatch.GetTimestamp());
        BinaryPrimitives.WriteUInt16BigEndian(message[2..], ChecksumOf(message));
        socket.Send(message);
    }

    public void Dispose() => socket.Dispose();

    /// <summary>Most systems let everybody open the first kind of socket, and all let root open the second.</summary>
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
            IsOver = true;
        }
    }

    private void OnReply(ReadOnlySpan<byte> message)
    {
        // Root's socket gives the packet with its IP header, which starts with the version and its length.
        if (message.Length > 0 && message[0] >> 4 == 4) message = message[Math.Min((message[0] & 15) * 4, message.Length)..];
        if (message.Length < MessageSize || message[0] != answer || BinaryPrimitives.ReadInt64BigEndian(message[8..]) != mark) return;
        answered(BinaryPrimitives.ReadUInt16BigEndian(message[6..]), Stopwatch.GetElapsedTime(BinaryPrimitives.ReadInt64BigEndian(message[16..])));
    }
}
