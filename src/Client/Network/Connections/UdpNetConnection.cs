using System.Net;
using System.Net.Sockets;
using KX.Utility;

namespace KX.Network;

/// <summary>
/// A reliable UDP connection to the game server. Each packet from the server holds one frame, after a byte that tells whether it is compressed
/// with zlib.
/// </summary>
public sealed class UdpNetConnection(INetworkEventHandler eventHandler) : INetworkConnection
{
    /// <summary>The error code passed to the handler when the connection is lost.</summary>
    private const int ConnectionLostError = 2;

    private const int MaxPacketSize = 65_532;

    /// <summary>Guards the peer, which may be lost at any time and must not be used afterwards.</summary>
    private readonly Lock gate = new();

    /// <summary>The connection's own socket. On a shared one, a late packet for the previous connection would end this one.</summary>
    private ReliableUdp? socket;
    private bool isClosed;
    private volatile bool hasFailed;
    private nint peer;

    /// <summary>Only logs that the library has no KCP mode.</summary>
    public static void SetKcpEnable(bool enable) => GameLog.Log($"Reliable UDP has no KCP mode that could be turned {(enable ? "on" : "off")}.");

    public void ConnectServer(string ip, uint port) => _ = ConnectAsync(ip, (int)port);

    public void SendDataReliable(byte[] buffer, int length)
    {
        lock (gate)
            if (HasConnected()) socket!.SendDataReliable(peer, buffer.AsSpan(0, length));
    }

    public void SendDataUnreliable(byte[] buffer, int length)
    {
        lock (gate)
            if (HasConnected()) socket!.SendDataUnreliable(peer, buffer.AsSpan(0, length));
    }

    public void OnUpdate()
    {
        lock (gate)
            while (HasConnected() && HandleNextEvent()) { }
    }

    public void Close()
    {
        lock (gate)
        {
            if (HasConnected()) socket!.ClosePeer(peer);
            Release();
            isClosed = true;
        }
    }

    public void SetTimeout(uint min, uint max)
    {
        lock (gate)
            if (HasConnected()) socket!.SetPeerTimeOut(peer, 0, min, max);
    }

    public uint GetNetworkDelay()
    {
        lock (gate) return (HasConnected() ? socket!.GetNetworkDelay(peer) : null) ?? NetworkManager.MAX_NETWORK_DELAY;
    }

    /// <summary>Whether the connection is established or being established: there is a peer, even if the server has not answered yet.</summary>
    public bool HasConnected() => peer != 0;

    public bool HasFailed() => hasFailed;

    /// <summary>Handles the next event of the socket. Returns false when there was none.</summary>
    private bool HandleNextEvent()
    {
        var kind = socket!.Tick(out nint from, out var packet);
        if (kind == Enet.EventKind.None) return false;
        if (from != peer) return true;
        switch (kind)
        {
            case Enet.EventKind.Connected:
                eventHandler.OnConnected(this);
                break;
            case Enet.EventKind.Disconnected:
                Release();
                GameLog.LogWarning("The connection to the server is lost: the server has closed it or does not answer.");
                eventHandler.OnDisconnected(this, ConnectionLostError);
                break;
            default:
                if (packet.Length is > 0 and <= MaxPacketSize) Receive(packet[0], packet[1..]);
                break;
        }

        return true;
    }

    private void Release()
    {
        socket?.Dispose();
        (socket, peer) = (null, 0);
    }

    private static ReliableUdp? Open()
    {
        try
        {
            return new ReliableUdp(peers: 1);
        }
        catch (Exception exception) when (exception is DllNotFoundException or IOException)
        {
            GameLog.LogError($"Reliable UDP is not available, only TCP: {exception.Message}");
            return null;
        }
    }

    private async Task ConnectAsync(string ip, int port)
    {
        try
        {
            var addresses = await Dns.GetHostAddressesAsync(ip, AddressFamily.InterNetwork).ConfigureAwait(false);
            lock (gate)
            {
                if (isClosed) return;
                if (addresses.Length > 0) socket = Open();
                peer = socket?.ConnectServer(new IPEndPoint(addresses[0], port)) ?? 0;
                if (peer != 0) return;
                Release();
                hasFailed = true;
                GameLog.LogError($"UdpNetConnection ConnectServer failed {ip}:{port}");
            }
        }
        catch (Exception exception) when (exception is SocketException or ArgumentException)
        {
            hasFailed = true;
            GameLog.LogError($"UdpNetConnection ConnectServer failed {ip}:{port}: {exception.Message}");
        }
    }

    /// <summary>Passes a frame to the handler, in an array that the handler may change, and decompressed with zlib if necessary.</summary>
    private void Receive(byte mark, ReadOnlySpan<byte> content)
    {
        bool isPlain = mark == Frame.UncompressedMark;
        byte[] buffer = BufferHelper.GetBuffer(content.Length) ?? new byte[content.Length];
        content.CopyTo(buffer);
        try
        {
            byte[] frame = isPlain ? buffer : Utils.Decompress(buffer, 0, content.Length);
            eventHandler.OnData(this, frame, isPlain ? content.Length : frame.Length);
        }
        catch (InvalidDataException exception)
        {
            GameLog.LogWarning($"A packet from the server can't be decompressed: {exception.Message}");
        }
        finally
        {
            BufferHelper.ReleaseBuffer(buffer);
        }
    }
}
