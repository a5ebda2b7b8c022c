using KX.Network;

namespace GameServer;

/// <summary>A game that is connected over reliable UDP.</summary>
internal sealed class UdpSession(ReliableUdp udp, nint peer, Limits limits) : Session(udp.GetOrigin(peer), "UDP", limits)
{
    public nint Peer => peer;

    // Once a session is over, its peer may be that of a new one.
    public override void Close()
    {
        if (!IsOver) udp.ClosePeer(peer);
    }

    protected override void Send(ReadOnlySpan<byte> frame)
    {
        if (!IsOver) udp.SendDataReliable(peer, [Frame.PlainMark, .. frame]);
    }
}
