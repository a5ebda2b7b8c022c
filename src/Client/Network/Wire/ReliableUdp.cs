using System.Net;
using System.Net.Sockets;
using static KX.Network.Enet;

namespace KX.Network;

/// <summary>One end of reliable UDP, with the peers it talks to. Any thread may call it.</summary>
internal sealed unsafe class ReliableUdp : IDisposable
{
    private const int Channels = 1;

    private readonly Lock turn = new();
    private readonly nint host;
    private Packet* received;

    /// <param name="listenOn">Where others can find this end; without it, it can only call them.</param>
    /// <exception cref="DllNotFoundException">The library is not installed.</exception>
    /// <exception cref="IOException">The address is taken, or none of IPv4.</exception>
    public ReliableUdp(int peers, IPEndPoint? listenOn = null)
    {
        if (Initialize() != 0) throw new IOException("Reliable UDP can't be started.");
        var address = listenOn is null ? default : Of(listenOn);
        host = CreateHost(listenOn is null ? null : &address, (nuint)peers, Channels, 0, 0);
        if (host == 0) throw new IOException($"Reliable UDP can't listen on {listenOn}.");
    }

    /// <summary>Limits the peers from one address and the unread bytes of each, so that no machine takes all peers or the memory. Without effect when the limits of the installed release of the library can't be set.</summary>
    public void SetLimits(int peersFromAddress, int unreadBytes)
    {
        if (!KnowsPeers) return;
        lock (turn) (((Host*)host)->MostPeersFromAddress, ((Host*)host)->MostUnread) = ((nuint)peersFromAddress, (nuint)unreadBytes);
    }

    /// <summary>Calls another end, and gives the handle for it; 0 when there are too many already. An event tells when it answers.</summary>
    public nint ConnectServer(IPEndPoint address)
    {
        lock (turn) return (nint)Connect(host, Of(address), Channels, 0);
    }

    /// <summary>Says goodbye. There is no event for that, here.</summary>
    public void ClosePeer(nint peer)
    {
        lock (turn)
        {
            Flush(host);
            Disconnect((Peer*)peer, 0);
            Flush(host);
        }
    }

    /// <summary>Gives what has happened next, with the packet if it was one. That holds until the next call.</summary>
    public EventKind Tick(out nint peer, out ReadOnlySpan<byte> data)
    {
        lock (turn)
        {
            if (received is not null) DestroyPacket(received);
            received = null;
            data = default;
            peer = 0;
            if (Service(host, out var next, 0) <= 0) return EventKind.None;

            peer = (nint)next.Peer;
            if (next.Kind != EventKind.Received) return next.Kind;
            received = next.Packet;
            data = new ReadOnlySpan<byte>(received->Data, (int)received->Length);
            return EventKind.Received;
        }
    }

    public void SendDataReliable(nint peer, ReadOnlySpan<byte> data) => Send(peer, data, Reliable);

    public void SendDataUnreliable(nint peer, ReadOnlySpan<byte> data) => Send(peer, data, 0);

    /// <summary>Sets after how many milliseconds without an answer a peer is lost: between the two, by how well it answered before.</summary>
    public void SetPeerTimeOut(nint peer, uint limit, uint minimum, uint maximum)
    {
        lock (turn) SetTimeout((Peer*)peer, limit, minimum, maximum);
    }

    /// <summary>Where the other end is.</summary>
    public IPEndPoint GetOrigin(nint peer) => new(((Peer*)peer)->Address.Host, ((Peer*)peer)->Address.Port);

    /// <summary>The way there and back in milliseconds; null when the installed release of the library can't be asked.</summary>
    public uint? GetNetworkDelay(nint peer)
    {
        lock (turn) return KnowsPeers ? ((Peer*)peer)->RoundTripTime : null;
    }

    public void Dispose()
    {
        lock (turn)
        {
            if (received is not null) DestroyPacket(received);
            received = null;
            DestroyHost(host);
        }
    }

    private void Send(nint peer, ReadOnlySpan<byte> data, uint flags)
    {
        fixed (byte* start = data)
        {
            lock (turn)
            {
                var packet = CreatePacket(start, (nuint)data.Length, flags);
                if (Enet.Send((Peer*)peer, 0, packet) != 0) DestroyPacket(packet);
            }
        }
    }

    private static Address Of(IPEndPoint address) => address.AddressFamily == AddressFamily.InterNetwork
        ? new Address { Host = BitConverter.ToUInt32(address.Address.GetAddressBytes()), Port = (ushort)address.Port }
        : throw new IOException($"Reliable UDP has no IPv6, so it can't use {address}.");
}
