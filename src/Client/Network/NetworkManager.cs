using System.Buffers.Binary;
using System.Security.Cryptography;
using KX.Const;
using KX.Core;
using KX.Manager;
using KX.Utility;

namespace KX.Network;

/// <summary>The connection to the game server. Scripts connect and send through it, and receive events and packets as messages.</summary>
[Exposed]
public class NetworkManager : View, INetworkEventHandler
{
    public const string NET_CONNECTED = "NET_CONNECTED";
    public const string NET_DISCONNECTED = "NET_DISCONNECTED";
    public const string NET_SERVER_DATA = "NET_SERVER_DATA";

    /// <summary>The maximum round-trip time in milliseconds, which also stands for a lost connection.</summary>
    public const uint MAX_NETWORK_DELAY = 9999;

    /// <summary>The assumed round-trip time until it is measured, in milliseconds.</summary>
    public const uint MIN_NETWORK_DELAY = 10;

    private const float PingInterval = 5;
    private const int UpdateInterval = 10;

    private readonly Queue<(INetworkConnection Connection, string Name, int Body)> netCmdList = [];
    private readonly MessageQueue netDataList = new();
    private readonly IcmpNetConnection pingConnection = new();
    private readonly FrameReader reader = new(LoadKey(ClientSettings.Current.RsaClientPrivateKey, Utils.GetRSAPrivateKey));
    private readonly FrameWriter writer = new(LoadKey(ClientSettings.Current.RsaServerPublicKey, Utils.GetRSAPublicKey));
    private readonly TrafficCounter traffic = new(ClientSettings.Current.LogTraffic);
    private readonly Thread netPackThread;
    private volatile bool netPackThreadStopped;
    private volatile INetworkConnection? connection;
    private volatile AES? aesPriviteKey;
    private float pingTime;
    private bool isRaisingDisconnect;

    public NetworkManager() => netPackThread = new Thread(NetPackThreadFunc) { IsBackground = true, Name = "Network" };

    /// <summary>Whether to connect over TCP by default, instead of reliable UDP.</summary>
    [Exposed] public bool usingTCP { get; set; }

    // ---- For scripts -----------------------------------------------------------------------------------------

    [Exposed] public void ConnectServer(string ip, uint port) => ConnectServer(ip, port, usingTCP);

    /// <summary>Disconnects from the last server, removes the session key, and starts to connect to a server.</summary>
    /// <remarks>
    /// Scripts receive "NET_CONNECTED" when the connection is established, and "NET_DISCONNECTED" when the server doesn't answer over reliable UDP.
    /// Other failures are reported only by <see cref="HasFailed"/>.
    /// </remarks>
    [Exposed]
    public void ConnectServer(string ip, uint port, bool useTcp)
    {
        ClosePeer();
        ResetAesPriviteKey();
        // Messages of the last server would look like those of the new one. A handler of "NET_DISCONNECTED" that reconnects still gets them:
        // they may contain the reason for the disconnect.
        if (!isRaisingDisconnect) netDataList.Clear();

        connection = useTcp ? new TcpNetConnection(this) : new UdpNetConnection(this);
        connection.ConnectServer(ip, port);
        pingConnection.ipAddr = ip;
    }

    /// <summary>Disconnects from the server, without raising <see cref="NET_DISCONNECTED"/>.</summary>
    [Exposed]
    public void ClosePeer()
    {
        connection?.Close();
        connection = null;
        pingConnection.ipAddr = null;
    }

    /// <summary>Sends a request, if there is a connection.</summary>
    /// <param name="buffer">A sequence number of two bytes, then the message.</param>
    /// <param name="length">Ignored: the whole buffer is sent.</param>
    /// <param name="encrypt">Whether to encrypt with the session key. Until there is one, the server's public key encrypts everything.</param>
    [Exposed]
    public void SendPackedDataReliable(ReadOnlySpan<byte> buffer, int length, bool encrypt = true)
    {
        if (connection is null) return;
        byte[] frame = EncryptAndHandleLength(buffer, ref length, encrypt);
        connection.SendDataReliable(frame, length);
    }

    /// <summary>Sets the session key, which encrypts this connection in both directions.</summary>
    /// <param name="key">Sixteen bytes of text; empty to return to the RSA keys of the settings. An invalid key is logged and ignored.</param>
    [Exposed]
    public void SetAesPriviteKey(string key)
    {
        if (key.Length == 0) ResetAesPriviteKey();
        else if (AES.IsValidKey(key)) aesPriviteKey = new AES(key);
        else GameLog.LogError("The session key is invalid and was ignored: it must have sixteen bytes.");
    }

    /// <summary>Whether the last <see cref="ConnectServer(string, uint)"/> has failed without raising <see cref="NET_DISCONNECTED"/>.</summary>
    [Exposed] public bool HasFailed() => connection?.HasFailed() ?? false;

    /// <summary>Returns the round-trip time measured by pings, in milliseconds; <see cref="MAX_NETWORK_DELAY"/> after a lost connection.</summary>
    [Exposed] public uint GetNetworkDelay() => pingConnection.rtt;

    [Exposed] public void SetKcpEnable(bool enable) => UdpNetConnection.SetKcpEnable(enable);

    // ---- For the rest of the game ----------------------------------------------------------------------------

    /// <summary>Sends an encrypted request that may be lost, which reduces the latency. Over TCP, it is sent reliably.</summary>
    /// <param name="buffer">A sequence number and the message, as for <see cref="SendPackedDataReliable"/>.</param>
    /// <param name="length">Ignored: the whole buffer is sent.</param>
    public void SendPackedDataUnreliable(ReadOnlySpan<byte> buffer, int length)
    {
        if (connection is null) return;
        byte[] frame = EncryptAndHandleLength(buffer, ref length, true);
        connection.SendDataUnreliable(frame, length);
    }

    public bool HasConnectedPeer() => connection?.HasConnected() ?? false;

    /// <inheritdoc cref="INetworkConnection.SetTimeout"/>
    public void SetTimeout(uint min, uint max) => connection?.SetTimeout(min, max);

    public void ResetAesPriviteKey() => aesPriviteKey = null;

    /// <summary>Returns a request as a network frame, encrypted if necessary. The next call reuses the array.</summary>
    /// <param name="length">Receives the length of the frame, which can be shorter than the array.</param>
    /// <exception cref="InvalidOperationException">
    /// There is neither a session key nor a public key of the server. Thrown even if <paramref name="encrypt"/> is false.
    /// </exception>
    public byte[] EncryptAndHandleLength(ReadOnlySpan<byte> content, ref int length, bool encrypt)
    {
        // Read only once: the network thread removes the key when the connection is lost.
        var session = aesPriviteKey;
        if (session is null && !writer.HasKey) throw new InvalidOperationException("Nothing can be sent: the settings have no RsaServerPublicKey.");
        ushort sequence = BinaryPrimitives.ReadUInt16BigEndian(content);
        var frame = writer.Write(content[sizeof(ushort)..], session, encrypt, sequence);
        length = frame.Count;
        traffic.Sent(content.Length - sizeof(ushort) + Frame.HeaderSize, length, Frame.GetMsgEncrpty(frame) != 0);
        return frame.Array!;
    }

    // ---- Events of connections, usually on the network thread ------------------------------------------------

    void INetworkEventHandler.OnConnected(INetworkConnection conn) => QueueEvent(conn, NET_CONNECTED, 0);

    void INetworkEventHandler.OnDisconnected(INetworkConnection conn, int error)
    {
        if (conn == connection) ResetAesPriviteKey();
        QueueEvent(conn, NET_DISCONNECTED, error);
    }

    void INetworkEventHandler.OnData(INetworkConnection conn, byte[] buffer, int length)
    {
        if (conn != connection)
        {
            GameLog.LogWarning(LogTexts.ForeignConnection);
            return;
        }

        if (reader.Read(buffer, length, aesPriviteKey, out var message) is { } problem)
        {
            GameLog.LogWarning(problem);
            return;
        }

        netDataList.Add(message);
        traffic.Received(length, message.Length + Frame.HeaderSize, Frame.GetMsgCompress(buffer), Frame.GetMsgEncrpty(buffer));
    }

    private void QueueEvent(INetworkConnection conn, string name, int body)
    {
        lock (netCmdList) netCmdList.Enqueue((conn, name, body));
    }

    private void NetPackThreadFunc()
    {
        while (!netPackThreadStopped)
        {
            try
            {
                if (!netDataList.IsFull) connection?.OnUpdate();
                pingConnection.Send();
            }
            catch (Exception exception)
            {
                GameLog.LogException(exception);
            }

            Thread.Sleep(UpdateInterval);
        }
    }

    // ---- Main thread -----------------------------------------------------------------------------------------

    protected override void OnAdded()
    {
        base.OnAdded();
        netPackThread.Start();
    }

    /// <summary>Passes the events and messages of the connection on to scripts, after all normal updates of the frame.</summary>
    protected override void OnLateFrame()
    {
        if (Facade.instance is null)
        {
            GameLog.LogError(LogTexts.NoFacade);
            return;
        }

        PostEvents();
        PostMessages();
        MeasureDelay();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        netPackThreadStopped = true;
        if (netPackThread.IsAlive) netPackThread.Join(1000);
        ClosePeer();
        ResetAesPriviteKey();
    }

    private void PostEvents()
    {
        while (TryTakeEvent(out var netEvent))
        {
            if (netEvent.Connection != connection) continue;
            bool isConnected = netEvent.Name == NET_CONNECTED;
            pingConnection.ResetPing(isConnected ? MIN_NETWORK_DELAY : MAX_NETWORK_DELAY);
            if (!isConnected) pingConnection.ipAddr = null;
            isRaisingDisconnect = !isConnected;
            try
            {
                facade.SendMessageCommand(netEvent.Name, netEvent.Body);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, this);
            }

            isRaisingDisconnect = false;
        }
    }

    private bool TryTakeEvent(out (INetworkConnection Connection, string Name, int Body) netEvent)
    {
        lock (netCmdList) return netCmdList.TryDequeue(out netEvent);
    }

    private void PostMessages()
    {
        netDataList.SwapBuffers();
        while (netDataList.TryRead(out int id, out nint body, out int bodySize))
        {
            try
            {
                using var readable = Facade.GetManager<LuaManager>().OrNull()?.MapPacket(body, bodySize) ?? default;
                facade.SendMessageCommand(NET_SERVER_DATA, body, bodySize, id);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, this);
            }
        }
    }

    private void MeasureDelay()
    {
        pingTime += Time.UnscaledDeltaTime;
        if (pingTime <= PingInterval) return;
        pingTime = 0;
        pingConnection.Update();
    }

    /// <summary>Reads an RSA key; null for an empty text, and with a message in the log for an invalid one.</summary>
    private static RSA? LoadKey(string text, Func<string, RSA> read)
    {
        if (text.Length == 0) return null;
        try
        {
            return read(text);
        }
        catch (Exception exception) when (exception is FormatException or CryptographicException)
        {
            GameLog.LogError($"An RSA key in the settings can't be read: {exception.Message}");
            return null;
        }
    }
}
