using System.Net;
using System.Net.Sockets;
using KX.Network;

namespace GameServer;

/// <summary>A client connected over TCP.</summary>
internal sealed class TcpSession : Session
{
    /// <summary>
    /// The client's connection. Null once closed: the session may be referenced much longer, and the stream may hold a large buffer of
    /// unread data.
    /// </summary>
    private FrameStream? stream;

    public TcpSession(Socket socket, Limits limits, Action<Session, byte[], int> received) : base((IPEndPoint)socket.RemoteEndPoint!, "TCP", limits) =>
        stream = new FrameStream(socket, limits.MaxMessageLength, (frame, length) => received(this, frame, length));

    public override void Update() => IsClosed |= stream?.Update() != SocketError.Success;

    public override void Close()
    {
        stream?.Dispose();
        stream = null;
    }

    public override void Flush() => IsClosed |= stream?.Flush() != SocketError.Success;

    protected override void Send(ReadOnlySpan<byte> frame) => stream?.Send(frame);
}
