using System.Net.Sockets;
using KX.Network;

namespace GameServer;

/// <summary>A game that is connected over TCP.</summary>
internal sealed class TcpSession : Session
{
    private readonly FrameStream stream;

    public TcpSession(Socket socket, Options options, Action<Session, byte[], int> received) : base($"{socket.RemoteEndPoint} over TCP", options) =>
        stream = new FrameStream(socket, options.LongestMessage, (frame, length) => received(this, frame, length));

    public void Update() => IsOver |= stream.Update() != SocketError.Success;

    public override void Close() => stream.Dispose();

    public override void Flush() => IsOver |= stream.Flush() != SocketError.Success;

    protected override void Send(ReadOnlySpan<byte> frame) => stream.Send(frame);
}
