using System.Runtime.InteropServices;

namespace KX.Network;

/// <summary>Bindings to the system's library for reliable UDP, as far as they are used.</summary>
internal static unsafe partial class Enet
{
    public const uint Reliable = 1;

    private const string Library = "libenet.so.7";

    /// <summary>Version 1.3.17, whose memory layout <see cref="Peer"/> and <see cref="Host"/> describe.</summary>
    private const uint KnownVersion = (1 << 16) | (3 << 8) | 17;

    /// <summary>Whether the installed version of the library has the memory layout that <see cref="Peer"/> and <see cref="Host"/> describe.</summary>
    public static bool HasKnownMemoryLayout => GetRelease() == KnownVersion;

    [LibraryImport(Library, EntryPoint = "enet_linked_version")]
    private static partial uint GetRelease();

    [LibraryImport(Library, EntryPoint = "enet_initialize")]
    public static partial int Initialize();

    [LibraryImport(Library, EntryPoint = "enet_host_create")]
    public static partial nint CreateHost(Address* listenOn, nuint peers, nuint channels, uint incomingBandwidth, uint outgoingBandwidth);

    [LibraryImport(Library, EntryPoint = "enet_host_destroy")]
    public static partial void DestroyHost(nint host);

    [LibraryImport(Library, EntryPoint = "enet_host_connect")]
    public static partial Peer* Connect(nint host, in Address address, nuint channels, uint data);

    [LibraryImport(Library, EntryPoint = "enet_host_service")]
    public static partial int Service(nint host, out Event next, uint milliseconds);

    [LibraryImport(Library, EntryPoint = "enet_host_flush")]
    public static partial void Flush(nint host);

    [LibraryImport(Library, EntryPoint = "enet_peer_send")]
    public static partial int Send(Peer* peer, byte channel, Packet* packet);

    [LibraryImport(Library, EntryPoint = "enet_peer_disconnect_now")]
    public static partial void Disconnect(Peer* peer, uint data);

    [LibraryImport(Library, EntryPoint = "enet_peer_timeout")]
    public static partial void SetTimeout(Peer* peer, uint limit, uint minimum, uint maximum);

    [LibraryImport(Library, EntryPoint = "enet_packet_create")]
    public static partial Packet* CreatePacket(byte* data, nuint length, uint flags);

    [LibraryImport(Library, EntryPoint = "enet_packet_destroy")]
    public static partial void DestroyPacket(Packet* packet);

    internal enum EventKind
    {
        None = 0,
        Connected = 1,
        Disconnected = 2,
        Received = 3,
    }

    [StructLayout(LayoutKind.Sequential)]
    public struct Address
    {
        /// <summary>The IPv4 address: four bytes in network order.</summary>
        public uint Host;
        public ushort Port;
    }

    [StructLayout(LayoutKind.Sequential)]
    public struct Event
    {
        public EventKind Kind;
        public Peer* Peer;
        public byte Channel;
        public uint Data;
        public Packet* Packet;
    }

    [StructLayout(LayoutKind.Sequential)]
    public struct Packet
    {
        public nuint References;
        public uint Flags;
        public byte* Data;
        public nuint Length;
    }

    /// <summary>A local socket. Only the limits are declared, since the library has no functions to set them.</summary>
    [StructLayout(LayoutKind.Explicit)]
    public struct Host
    {
        /// <summary>The maximum number of peers with the same address, including those that have not completed the handshake.</summary>
        [FieldOffset(11000)] public nuint MaxPeersFromAddress;

        /// <summary>The maximum number of received but unread bytes of one peer, including incomplete packets.</summary>
        [FieldOffset(11016)] public nuint MaxUnread;
    }

    /// <summary>A remote peer. Only the fields in use are declared.</summary>
    [StructLayout(LayoutKind.Explicit)]
    public struct Peer
    {
        /// <summary>The peer's address, at the same offset in all versions 1.3.</summary>
        [FieldOffset(36)] public Address Address;
        [FieldOffset(200)] public uint RoundTripTime;
    }
}
