/*
 * Runs the game's NetworkManager against a server inside the test, over TCP or reliable UDP.
 * Connection events and messages reach Hear through a Listener while frames run, and it records
 * them as text in heard. WaitFor runs those frames and hands out what has been recorded since its
 * last call, so each assertion also proves that nothing else arrived. Some tests deliberately run
 * no frame for a while, to leave events undelivered. The settings are static, so Dispose replaces
 * them after each test.
 */
using System.Buffers.Binary;
using System.IO.Compression;
using System.Net;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using Client.Tests.Core;
using KX;
using KX.Const;
using KX.Core;
using KX.Network;

namespace Client.Tests.Networking;

/// <summary>Tests the manager with a server that the test controls, and that also sends invalid data.</summary>
public sealed class NetworkManagerTests : IDisposable
{
    private const string Key = "0123456789abcdef";

    private readonly RSA serverKey = RSA.Create(1024);
    private readonly FrameWriter writer = new(null);
    private readonly List<string> heard = [];
    private readonly TcpListener listener = new(IPAddress.Loopback, 0);
    private readonly TemporaryGame game = new();

    /// <summary>Called when the game is notified that the connection is lost.</summary>
    private Action? lost;

    public NetworkManagerTests()
    {
        ClientSettings.Current = new ClientSettings { RsaServerPublicKey = serverKey.ExportSubjectPublicKeyInfoPem() };
        game.Add<NetworkManager>();
        var thing = new GameObject("listener");
        // The object stays inactive until Names and Answer are set, so that the listener has both
        // when it is activated.
        thing.SetActive(false);
        var scripts = thing.AddComponent<Listener>();
        scripts.Names = [NetworkManager.NET_CONNECTED, NetworkManager.NET_DISCONNECTED, NetworkManager.NET_SERVER_DATA];
        scripts.Answer = message => Hear((Message)message);
        thing.SetActive(true);
        listener.Start();
    }

    private static NetworkManager Manager => FrameworkFacade.netManager;

    public void Dispose()
    {
        game.Dispose();
        listener.Dispose();
        ClientSettings.Current = new ClientSettings();
    }

    [Fact]
    public void Messages_arrive_complete_and_in_order_however_the_tcp_stream_is_split()
    {
        using var server = Connect();
        Assert.Equal(10u, Manager.GetNetworkDelay());
        foreach (byte one in Write(1, "bit by bit"))
        {
            server.Send([one]);
            // The pause makes it likely that each byte arrives on its own, instead of being merged
            // with the next one.
            Thread.Sleep(1);
        }

        server.Send([.. Enumerable.Range(2, 5000).SelectMany(id => Write(id, "many"))]);
        server.Send(Write(6000, new string('x', 900_000)));
        Assert.Equal(["1 bit by bit", .. Enumerable.Range(2, 5000).Select(static id => $"{id} many"), $"6000 {new string('x', 900_000)}"], WaitFor(5002));
    }

    [Fact]
    public void Unreadable_frames_and_exceptions_in_subscribers_do_not_block_later_messages()
    {
        using var server = Connect();
        byte[] unreadable = Write(2, "unreadable");
        // A flag that the reader rejects, while the length stays correct, so the start of the next
        // frame is still known. The message with id -1 makes Hear throw.
        unreadable[4] = 8;
        server.Send([.. Write(1, "first"), .. unreadable, .. Write(-1, "fails"), .. Write(3, "next")]);
        server.Send(Write(4, "last"));
        Assert.Equal(["1 first", "3 next", "4 last"], WaitFor(3));
    }

    [Fact]
    public void The_session_key_replaces_the_public_key_of_the_server_until_scripts_remove_it()
    {
        using var server = Connect();
        Send("first");
        // Without a session key a request is encrypted for the server's RSA key. The content
        // starts after the header of 7 bytes and equals the text, without the two bytes that Send
        // puts before it.
        Assert.Equal("first", Encoding.UTF8.GetString(RsaBlocks.Decrypt(serverKey, ReadFrame(server)[7..])));
        // A key of an unsuitable length isn't adopted: the next request is still a single RSA
        // block of 128 bytes.
        Manager.SetAesPriviteKey("too short");
        Send("still for the server alone");
        Assert.Equal(7 + 128, ReadFrame(server).Length);

        Manager.SetAesPriviteKey(Key);
        Send("second");
        byte[] frame = ReadFrame(server);
        // Decrypt returns the length of the plain text, 6 for "second".
        Assert.Equal(6, new AES(Key).Decrypt(frame, 7, frame.Length - 7));
        server.Send([.. writer.Write([0, 0, 0, 7, .. "welcome"u8], new AES(Key), encrypt: true)]);
        server.Dispose();
        // The message and the disconnect event can arrive in either order, so both are sorted
        // before the comparison.
        Assert.Equal(["7 welcome", "NET_DISCONNECTED 10054"], WaitFor(2).Order(StringComparer.Ordinal));
        Assert.Equal((false, 9999u), (Manager.HasConnectedPeer(), Manager.GetNetworkDelay()));

        using var next = Connect();
        // Scripts remove the session key with an empty text.
        Manager.SetAesPriviteKey(Key);
        Manager.SetAesPriviteKey("");
        Send("anew");
        Assert.Equal("anew", Encoding.UTF8.GetString(RsaBlocks.Decrypt(serverKey, ReadFrame(next)[7..])));
    }

    [Fact]
    public void The_round_trip_time_to_the_server_is_measured()
    {
        // Opening an echo socket first skips the test where the system doesn't permit one. Until a
        // reply arrives, the delay stays at MIN_NETWORK_DELAY.
        OpenEcho(static (_, _) => { }).Dispose();
        using var server = Connect();
        Assert.Equal(NetworkManager.MIN_NETWORK_DELAY, Manager.GetNetworkDelay());
        Assert.True(TemporaryGame.RunUntil(static () => Manager.GetNetworkDelay() < NetworkManager.MIN_NETWORK_DELAY));
    }

    [Fact]
    public void A_ping_ignores_replies_to_other_sockets()
    {
        int first = 0;
        using var other = OpenEcho(static (_, _) => { });
        // CompareExchange stores a number just while first is 0, so the earliest reply counts.
        // Ping 1 goes out first through the other socket. If its reply were accepted here, first
        // could become 1.
        using var own = OpenEcho((number, _) => Interlocked.CompareExchange(ref first, number, 0));
        other.SendPing(1);
        own.SendPing(2);
        Assert.True(TemporaryGame.RunUntil(() => first != 0));
        Assert.Equal(2, first);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(6)]
    [InlineData(-1)]
    [InlineData(int.MaxValue)]
    public void A_frame_with_an_invalid_length_ends_the_connection(int length)
    {
        using var server = Connect();
        byte[] frame = new byte[7];
        BinaryPrimitives.WriteInt32BigEndian(frame, length);
        // The good frame in the same packet must still be delivered before the invalid length
        // makes the rest of the stream unusable.
        server.Send([.. Write(1, "good"), .. frame]);
        Assert.Equal(["1 good", "NET_DISCONNECTED 10040"], WaitFor(2).Order(StringComparer.Ordinal));
    }

    [Fact]
    public void Requests_to_a_slow_server_are_buffered_until_a_full_buffer_ends_the_connection()
    {
        string large = new('x', 100_000);
        using var server = Connect();
        Manager.SetAesPriviteKey(Key);
        for (int i = 0; i < 40; i++) Send(large);
        // The server reads nothing until about 4 MB have been sent, so the game has to buffer
        // them. Each frame has 7 + 100,016 bytes, as padding adds a whole block to 100,000.
        for (int i = 0; i < 40; i++) Assert.Equal(100_023, ReadFrame(server).Length);

        while (Manager.HasConnectedPeer()) Send(large);
        Assert.Equal(["NET_DISCONNECTED 10055"], WaitFor(1));
    }

    [Fact]
    public void A_new_connection_receives_no_messages_of_the_previous_one()
    {
        using var last = Connect();
        last.Send(Write(1, "late"));
        last.Dispose();
        // Waiting without frames leaves the late message and the disconnect event undelivered.
        // Connect then asserts that NET_CONNECTED is the one thing heard, so both must be gone.
        Assert.True(SpinWait.SpinUntil(static () => !Manager.HasConnectedPeer(), 30_000));
        using var server = Connect();
        server.Send(Write(2, "new"));
        Assert.Equal(["2 new"], WaitFor(1));
    }

    [Fact]
    public void Closing_the_connection_raises_no_disconnect_event()
    {
        using var server = Connect();
        Manager.ClosePeer();
        // Receiving 0 bytes means that the game has closed its side of the connection.
        Assert.Equal(0, server.Receive(new byte[1]));
        GameLoop.RunFrame(0.016);
        Assert.Empty(heard);
    }

    [Fact]
    public void The_last_message_before_a_disconnect_arrives_after_the_disconnect_event_even_if_its_handler_reconnects()
    {
        using var last = Connect();
        last.Send(Write(1, "you have to go"));
        last.Dispose();
        Assert.True(SpinWait.SpinUntil(static () => !Manager.HasConnectedPeer(), 30_000));
        // Here the reconnect happens inside the disconnect handler, while events are being
        // delivered. Unlike a reconnect before the first frame, it must not discard the message
        // that is still waiting.
        lost = () => Manager.ConnectServer("localhost", (uint)((IPEndPoint)listener.LocalEndpoint).Port, useTcp: true);
        Assert.Equal(["NET_DISCONNECTED 10054", "1 you have to go", "NET_CONNECTED 0"], WaitFor(3));
    }

    [Fact]
    public void The_first_byte_of_a_reliable_udp_packet_tells_whether_its_frame_is_compressed()
    {
        // UDP and TCP ports are separate, so the server can use the number that the TCP listener
        // already has.
        using var server = new ReliableUdp(1, (IPEndPoint)listener.LocalEndpoint);
        nint client = 0;
        byte[] request = [];
        Manager.ConnectServer("localhost", (uint)((IPEndPoint)listener.LocalEndpoint).Port, useTcp: false);
        Assert.Equal(["NET_CONNECTED 0"], WaitFor(1, Listen));
        Send("first");
        Assert.True(TemporaryGame.RunUntil(() => Listen() && request.Length > 0));
        // Requests carry no leading byte: the header starts at index 0, and the content at 7.
        Assert.Equal("first", Encoding.UTF8.GetString(RsaBlocks.Decrypt(serverKey, request[7..])));

        server.SendDataReliable(client, [(byte)'0', .. Write(1, "plain")]);
        // A packet without a frame and one that can't be unpacked are dropped, and the connection
        // goes on: the compressed message after them still arrives.
        server.SendDataReliable(client, [(byte)'0']);
        server.SendDataReliable(client, [(byte)'1', .. "not packed at all"u8]);
        server.SendDataReliable(client, [(byte)'1', .. Pack(Write(2, new string('x', 50_000)))]);
        Assert.Equal(["1 plain", $"2 {new string('x', 50_000)}"], WaitFor(2, Listen));
        server.ClosePeer(client);
        Assert.Equal(["NET_DISCONNECTED 2"], WaitFor(1, Listen));

        bool Listen()
        {
            var what = server.Tick(out nint peer, out var packet);
            if (what == Enet.EventKind.Connected) client = peer;
            if (what == Enet.EventKind.Received) request = packet.ToArray();
            return true;
        }
    }

    [Fact]
    public void Cancelling_a_reliable_udp_connection_attempt_does_not_affect_the_next_one()
    {
        using var server = new ReliableUdp(8, (IPEndPoint)listener.LocalEndpoint);
        for (int i = 0; i < 3; i++)
        {
            // The server answers only when the attempt has been given up.
            Manager.ConnectServer("localhost", (uint)((IPEndPoint)listener.LocalEndpoint).Port, useTcp: false);
            // HasConnectedPeer is already true during an attempt, since the server hasn't run yet
            // and can't have answered.
            Assert.True(TemporaryGame.RunUntil(Manager.HasConnectedPeer));
            Thread.Sleep(20);
            Manager.ClosePeer();
            Listen();
        }

        Manager.ConnectServer("localhost", (uint)((IPEndPoint)listener.LocalEndpoint).Port, useTcp: false);
        Assert.Equal(["NET_CONNECTED 0"], WaitFor(1, Listen));
        // More frames on both sides give late events of the abandoned attempts a chance to show
        // up. None may be heard, or end the current connection.
        for (int i = 0; i < 20; i++) TemporaryGame.RunUntil(Listen);
        Assert.Equal((true, 0), (Manager.HasConnectedPeer(), heard.Count));

        bool Listen()
        {
            while (server.Tick(out _, out _) != Enet.EventKind.None) { }
            return true;
        }
    }

    // ---- The server's side -----------------------------------------------------------------------------------

    /// <summary>Connects the game over TCP, and returns the server's socket.</summary>
    private Socket Connect()
    {
        Manager.ConnectServer("localhost", (uint)((IPEndPoint)listener.LocalEndpoint).Port, useTcp: true);
        var server = listener.AcceptSocket();
        server.ReceiveTimeout = 30_000;
        Assert.Equal(["NET_CONNECTED 0"], WaitFor(1));
        return server;
    }

    private byte[] Write(int id, string text)
    {
        byte[] message = [0, 0, 0, 0, .. Encoding.UTF8.GetBytes(text)];
        BinaryPrimitives.WriteInt32BigEndian(message, id);
        return [.. writer.Write(message, null, encrypt: false)];
    }

    private static byte[] ReadFrame(Socket server)
    {
        // The stream doesn't own the socket, so disposing it leaves the connection open for the
        // next frame.
        using var stream = new NetworkStream(server);
        byte[] length = new byte[4];
        stream.ReadExactly(length);
        // The length counts its own four bytes, which have been read already.
        byte[] rest = new byte[BinaryPrimitives.ReadInt32BigEndian(length) - 4];
        stream.ReadExactly(rest);
        return [.. length, .. rest];
    }

    private static byte[] Pack(byte[] bytes)
    {
        using var packed = new MemoryStream();
        // The packer has to be disposed before the bytes are taken, because that writes the end of
        // the compressed data.
        using (var packer = new ZLibStream(packed, CompressionLevel.Fastest)) packer.Write(bytes);
        return packed.ToArray();
    }

    // ---- The game's side -------------------------------------------------------------------------------------

    private static PingSocket OpenEcho(Action<ushort, TimeSpan> answered)
    {
        try
        {
            return new PingSocket(IPAddress.Loopback, answered);
        }
        catch (SocketException)
        {
            Assert.Skip("On this system only root can ask for an echo.");
            // Assert.Skip throws by itself; this line satisfies the compiler, which wants each
            // path to return or throw.
            throw;
        }
    }

    private static void Send(string text) => Manager.SendPackedDataReliable([0, 1, .. Encoding.UTF8.GetBytes(text)], 0);

    private void Hear(Message message)
    {
        if (message.cmdId == -1 && message.IsPacket) throw new InvalidOperationException("This listener fails.");
        // The handler runs before the event is recorded, so a reconnect in it starts first but is
        // heard later.
        if (message.name == NetworkManager.NET_DISCONNECTED) lost?.Invoke();
        heard.Add(message.IsPacket ? $"{message.cmdId} {Marshal.PtrToStringUTF8(message.pbody, message.bodySize)}" : $"{message.name} {message.body}");
    }

    /// <summary>Runs frames until enough events and messages have arrived. Returns those since the last call.</summary>
    /// <param name="meanwhile">Called before each frame, to run the server.</param>
    private List<string> WaitFor(int count, Func<bool>? meanwhile = null)
    {
        // The result of RunUntil is ignored: after a timeout the caller's comparison fails and
        // shows what did arrive. The server's step comes first, so it runs in each frame.
        TemporaryGame.RunUntil(() => (meanwhile?.Invoke() ?? true) && heard.Count >= count);
        List<string> all = [.. heard];
        heard.Clear();
        return all;
    }
}
