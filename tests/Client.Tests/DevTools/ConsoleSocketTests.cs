/*
 * Connects to the debug console of the client over real sockets and checks its port, greeting,
 * token and text decoding. Listen stores the settings, adds the SocketManager and then a listener
 * that collects the messages in heard. Replies are read straight from the socket, but messages
 * reach heard only while frames run, which is why the tests use RunUntil or RunFrame before they
 * look at it.
 */
using System.Net.Sockets;
using System.Text;
using Client.Tests.Core;
using KX;
using KX.Const;
using KX.Manager;

namespace Client.Tests.DevTools;

public sealed class ConsoleSocketTests : IDisposable
{
    private const int Port = 18890;
    private readonly TemporaryGame game = new();
    private readonly List<string> heard = [];

    public void Dispose()
    {
        game.Dispose();
        ClientSettings.Current = new ClientSettings();
    }

    [Fact]
    public void Console_socket_listens_on_the_next_free_port_and_serves_only_the_latest_connection()
    {
        // Port 0 lets the system choose a free port, which this listener then keeps occupied.
        using var other = new TcpListener(System.Net.IPAddress.Loopback, 0);
        other.Start();
        int taken = ((System.Net.IPEndPoint)other.LocalEndpoint).Port;
        Listen(new ClientSettings { ConsoleSocket = true, ConsolePort = taken });
        Assert.InRange(AppFacade.socketManager.Port, taken + 1, taken + 100);

        using var first = Connect();
        Assert.Equal("Velmora debug socket\r\n>", Read(first));
        using var second = Connect();
        Assert.Equal("Velmora debug socket\r\n>", Read(second));
        // An empty read means that the client has closed the first connection.
        Assert.Equal("", Read(first));
        Assert.True(TemporaryGame.RunUntil(() => heard.Count(line => line == "SOCKET_CONNECT ") == 2));
        AppFacade.socketManager.SendString("完");
        Assert.Equal("完", Read(second));
    }

    [Fact]
    public void Console_socket_forwards_a_character_only_when_all_of_its_bytes_have_arrived()
    {
        Listen(new ClientSettings { ConsoleSocket = true, ConsolePort = Port });
        using var console = Connect();
        byte[] text = Encoding.UTF8.GetBytes("say 好");
        // The text has 7 bytes, 4 for "say " and 3 for the last character. The first 6 are sent,
        // so "say " arrives alone and the 2 bytes of the unfinished character must be kept for the
        // next read.
        Send(console, text[..^1]);
        Assert.True(TemporaryGame.RunUntil(() => heard.Contains("SOCKET_DATA say ")));
        Send(console, text[^1..]);
        Assert.True(TemporaryGame.RunUntil(() => heard.Contains("SOCKET_DATA 好")));
    }

    [Fact]
    public void Console_socket_requires_a_setting_and_for_remote_access_a_token()
    {
        Listen(new ClientSettings());
        // Port 0 means that the socket does not listen.
        Assert.Equal(0, AppFacade.socketManager.Port);
        // The old manager has to go before Listen adds another one; the frame gives its removal
        // time to finish.
        AppFacade.instance.RemoveManager(typeof(SocketManager));
        GameLoop.RunFrame(0.02);

        // An address open to other machines without a token must not listen at all.
        Listen(new ClientSettings { ConsoleSocket = true, ConsoleAddress = "0.0.0.0", ConsolePort = Port });
        Assert.Equal(0, AppFacade.socketManager.Port);
        AppFacade.instance.RemoveManager(typeof(SocketManager));
        GameLoop.RunFrame(0.02);

        Listen(new ClientSettings { ConsoleSocket = true, ConsoleAddress = "0.0.0.0", ConsolePort = Port, ConsoleToken = "let me in" });
        using var stranger = Connect();
        // One letter differs from the token. The connection is closed without a greeting, even
        // though it comes from the same machine.
        Send(stranger, "let me on\n"u8);
        Assert.Equal("", Read(stranger));
        using var friend = Connect();
        Send(friend, "let me in\n"u8);
        Assert.Equal("Velmora debug socket\r\n>", Read(friend));
    }

    [Fact]
    public void Console_socket_rejects_http_requests()
    {
        Listen(new ClientSettings { ConsoleSocket = true, ConsolePort = Port });
        using var page = Connect();
        Assert.Equal("Velmora debug socket\r\n>", Read(page));
        Send(page, Encoding.UTF8.GetBytes($"POST /{new string('a', 3000)} HTTP/1.1\r\nContent-Type: text/plain\r\n\r\nos.exit()"));
        // Hanging up can show as an empty read or as an exception of the socket, so the empty read
        // is turned into an exception too.
        Assert.ThrowsAny<Exception>(() =>
        {
            if (Read(page).Length == 0) throw new IOException("It hung up.");
        });
        // A forwarded line would need frames to reach heard, so some run before its absence is
        // checked.
        for (int i = 0; i < 5; i++) GameLoop.RunFrame(0.02);
        Assert.DoesNotContain(heard, static line => line.StartsWith("SOCKET_DATA"));
    }

    private void Listen(ClientSettings settings)
    {
        // The settings must be in place before the manager is added, since the tests read its port
        // right afterwards.
        ClientSettings.Current = settings;
        game.Add<SocketManager>();
        var thing = new GameObject("listener");
        thing.SetActive(false);
        var listener = thing.AddComponent<Listener>();
        listener.Names = ["SOCKET_CONNECT", "SOCKET_DATA"];
        // This fills the list of the test, not the listener's own list. A message without a body
        // ends with the space.
        listener.Answer = message => heard.Add($"{message.name} {message.body}");
        thing.SetActive(true);
    }

    /// <summary>
    /// The timeout makes a read fail after 30 seconds instead of blocking the test forever.
    /// </summary>
    private static TcpClient Connect() => new("127.0.0.1", AppFacade.socketManager.Port) { ReceiveTimeout = 30_000 };

    private static void Send(TcpClient console, ReadOnlySpan<byte> bytes) => console.GetStream().Write(bytes);

    /// <summary>
    /// Makes a single read of up to 100 bytes, which is enough for the short texts here.
    /// </summary>
    private static string Read(TcpClient console)
    {
        byte[] buffer = new byte[100];
        return Encoding.UTF8.GetString(buffer, 0, console.GetStream().Read(buffer));
    }
}
