using System.Net;
using System.Net.Sockets;
using static KX.Network.Enet;

namespace KX.Network;

/// <summary>A reliable UDP socket and its peers. Thread-safe.</summary>
internal sealed unsafe class ReliableUdp : IDisposable
{
    private const int Channels = 1;

    private readonly Lock gate = new();
    private readonly nint host;
    private Packet* received;

    /// <summary>Opens a reliable UDP socket, for a server or a client.</summary>
    /// <param name="peers">The maximum number of peers.</param>
    /// <param name="listenOn">The address on which a server accepts peers; null for a client, which only connects to others.</param>
    /// <exception cref="DllNotFoundException">The system's library for reliable UDP is not installed.</exception>
    /// <exception cref="IOException">The address is in use, or not an IPv4 address.</exception>
    public ReliableUdp(int peers, IPEndPoint? listenOn = null)
    {
        if (Initialize() != 0) throw new IOException("Reliable UDP can't be started.");
        var address = listenOn is null ? default : Of(listenOn);
        host = CreateHost(listenOn is null ? null : &address, (nuint)peers, Channels, 0, 0);
        if (host == 0) throw new IOException($"Reliable UDP can't listen on {listenOn}.");
    }

    /// <summary>Limits the peers per address and the unread bytes per peer, so that no machine can take all peers or the memory.</summary>
    /// <remarks>Without effect if the memory layout of the installed library version is unknown.</remarks>
    public void SetLimits(int peersFromAddress, int unreadBytes)
    {
        if (!HasKnownMemoryLayout) return;
        lock (gate) (((Host*)host)->MaxPeersFromAddress, ((Host*)host)->MaxUnread) = ((nuint)peersFromAddress, (nuint)unreadBytes);
    }

    /// <summary>
    /// Starts to connect to a server, whose answer <see cref="Tick"/> reports. Returns the handle of the peer, or 0 when there are too many peers.
    /// </summary>
    public nint ConnectServer(IPEndPoint address)
    {
        lock (gate) return (nint)Connect(host, Of(address), Channels, 0);
    }

    /// <summary>
    /// Disconnects a peer, after sending it the queued data and a notice. These are sent only once, even if they get lost. Raises no local event.
    /// </summary>
    public void ClosePeer(nint peer)
    {
        lock (gate)
        {
            Flush(host);
            Disconnect((Peer*)peer, 0);
            Flush(host);
        }
    }

    /// <summary>Returns the next event, with the data of a received packet. The data is valid until the next call.</summary>
    public EventKind Tick(out nint peer, out ReadOnlySpan<byte> data)
    {
        lock (gate)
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

    /// <summary>
    /// Sets the timeout, in milliseconds, after which a peer that doesn't answer is lost. It depends on the peer's earlier response times.
    /// </summary>
    /// <param name="limit">The factor for the earlier response times; 0 for the default of the library.</param>
    public void SetPeerTimeOut(nint peer, uint limit, uint minimum, uint maximum)
    {
        lock (gate) SetTimeout((Peer*)peer, limit, minimum, maximum);
    }

    /// <summary>Returns the address of a peer.</summary>
    public IPEndPoint GetOrigin(nint peer) => new(((Peer*)peer)->Address.Host, ((Peer*)peer)->Address.Port);

    /// <summary>Returns the round-trip time in milliseconds; null if the memory layout of the installed library version is unknown.</summary>
    public uint? GetNetworkDelay(nint peer)
    {
        lock (gate) return HasKnownMemoryLayout ? ((Peer*)peer)->RoundTripTime : null;
    }

    public void Dispose()
    {
        lock (gate)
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
            lock (gate)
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
