using KX.Network;

namespace GameServer;

/// <summary>A client connected over reliable UDP.</summary>
internal sealed class UdpSession(ReliableUdp udp, nint peer, Limits limits) : Session(udp.GetOrigin(peer), "UDP", limits)
{
    public nint Peer => peer;

    // Closes the client's connection. Does nothing if it is lost already: its peer handle may belong to another connection.
    public override void Close()
    {
        if (!IsClosed) udp.ClosePeer(peer);
    }

    protected override void Send(ReadOnlySpan<byte> frame)
    {
        if (!IsClosed) udp.SendDataReliable(peer, [Frame.UncompressedMark, .. frame]);
    }
}
