using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;
using KX.Const;
using KX.Utility;

namespace KX.Core;

/// <summary>The server socket for the developers' console. It serves one connection: a new one closes the previous one.</summary>
internal sealed partial class ConsoleSocket : IDisposable
{
    private const int BufferSize = 1024;
    private const int Backlog = 10;
    private const int SendTimeout = 2000;
    private const string Greeting = "Velmora debug socket\r\n>";

    private readonly Socket listener;
    private readonly Action connected;
    private readonly Action<string> received;
    private readonly string token;
    private volatile Socket? client;

    private ConsoleSocket(Socket listener, string token, Action connected, Action<string> received)
    {
        this.listener = listener;
        this.token = token;
        this.connected = connected;
        this.received = received;
        _ = AcceptAsync();
    }

    public int Port => ((IPEndPoint)listener.LocalEndPoint!).Port;

    /// <summary>
    /// Listens for the developers' console, on the configured port or the next free one. Returns null if that fails, with an error in the log.
    /// </summary>
    /// <remarks>Both callbacks are called on other threads.</remarks>
    public static ConsoleSocket? Open(ClientSettings settings, Action connected, Action<string> received)
    {
        if (!IPAddress.TryParse(settings.ConsoleAddress, out var address))
        {
            GameLog.LogError($"The developer console can't listen: \"{settings.ConsoleAddress}\" is not an IP address.");
            return null;
        }

        string token = IPAddress.IsLoopback(address) ? "" : settings.ConsoleToken;
        if (token.Length == 0 && !IPAddress.IsLoopback(address))
        {
            GameLog.LogError($"The developer console does not listen on {address}: others could reach it, and no ConsoleToken is set.");
            return null;
        }

        for (int port = settings.ConsolePort; port <= IPEndPoint.MaxPort; port++)
            if (TryListen(address, port) is { } listener) return new ConsoleSocket(listener, token, connected, received);

        GameLog.LogError($"The developer console found no free port from {settings.ConsolePort} on.");
        return null;
    }

    public void Send(string text)
    {
        if (client is { } socket) Send(socket, text);
    }

    public void Dispose()
    {
        client?.Dispose();
        listener.Dispose();
    }

    private void Send(Socket socket, string text)
    {
        try
        {
            socket.Send(Encoding.UTF8.GetBytes(text));
        }
        catch (Exception exception) when (exception is SocketException or ObjectDisposedException)
        {
            GameLog.Log($"The developer console has disconnected: {exception.Message}");
            RemoveClient(socket);
        }
    }

    private static Socket? TryListen(IPAddress address, int port)
    {
        var socket = new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp);
        try
        {
            socket.Bind(new IPEndPoint(address, port));
            socket.Listen(Backlog);
            return socket;
        }
        catch (SocketException)
        {
            socket.Dispose();
            return null;
        }
    }

    private async Task AcceptAsync()
    {
        try
        {
            while (true)
            {
                var next = await listener.AcceptAsync().ConfigureAwait(false);
                next.SendTimeout = SendTimeout;
                _ = ServeAsync(next);
            }
        }
        catch (Exception exception) when (exception is SocketException or ObjectDisposedException)
        {
            // The listener was closed.
        }
    }

    private async Task ServeAsync(Socket socket)
    {
        byte[] buffer = new byte[BufferSize];
        char[] text = new char[BufferSize];
        // Keeps the first bytes of a character until the rest arrives.
        var decoder = Encoding.UTF8.GetDecoder();
        try
        {
            if (token.Length > 0 && !await CheckTokenAsync(socket).ConfigureAwait(false)) return;
            if (Interlocked.Exchange(ref client, socket) is { } last) Close(last);
            Send(socket, Greeting);
            connected();

            while (true)
            {
                int size = await socket.ReceiveAsync(buffer).ConfigureAwait(false);
                if (size == 0) return;
                int length = decoder.GetChars(buffer, 0, size, text, 0);
                if (HttpRequestStart().IsMatch(text.AsSpan(0, length)))
                {
                    GameLog.LogError("The developer console received an HTTP request, and closed the connection.");
                    return;
                }

                if (length > 0) received(new string(text, 0, length));
            }
        }
        catch (Exception exception) when (exception is SocketException or ObjectDisposedException)
        {
            // The connection was lost, or replaced by a new one.
        }
        finally
        {
            RemoveClient(socket);
        }
    }

    /// <summary>Matches the start of an HTTP request. Any web page can send one to this machine, and its text must not run as a script.</summary>
    [GeneratedRegex("^[A-Z]+ /")]
    private static partial Regex HttpRequestStart();

    /// <summary>Returns whether a connection begins with the token and a line feed. Reads no further, so that no text is lost.</summary>
    private async Task<bool> CheckTokenAsync(Socket socket)
    {
        byte[] expected = Encoding.UTF8.GetBytes(token + "\n");
        byte[] line = new byte[expected.Length];
        for (int read = 0; read < line.Length;)
        {
            int size = await socket.ReceiveAsync(line.AsMemory(read)).ConfigureAwait(false);
            if (size == 0) return false;
            read += size;
        }

        return CryptographicOperations.FixedTimeEquals(line, expected);
    }

    private void RemoveClient(Socket socket)
    {
        Interlocked.CompareExchange(ref client, null, socket);
        Close(socket);
    }

    /// <summary>Closes a connection gracefully, so that the other side reads its end and not an error.</summary>
    private static void Close(Socket socket)
    {
        try
        {
            socket.Shutdown(SocketShutdown.Both);
        }
        catch (Exception exception) when (exception is SocketException or ObjectDisposedException)
        {
            // The other side has closed the connection first.
        }

        socket.Dispose();
    }
}
