using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Threading.Channels;
using KX.Const;

namespace KX.DevTools;

/// <summary>Sends the log to a viewer on the developers' network. Entries that are logged while it is not connected are sent later.</summary>
public sealed class RemoteLog : IDisposable
{
    private const string NetworkError = "RemoteLog网络错误：";
    private const string Disconnected = "RemoteLog网络连接已经断开。";

    /// <summary>The maximum number of unsent entries; beyond it, the oldest are dropped, so that the queue can't fill the memory.</summary>
    private const int MaxUnsentEntries = 10_000;

    private static readonly TimeSpan retryDelay = TimeSpan.FromSeconds(1);

    private readonly Channel<LogEntry> queue = Channel.CreateBounded<LogEntry>(new BoundedChannelOptions(MaxUnsentEntries) { FullMode = BoundedChannelFullMode.DropOldest });
    private readonly CancellationTokenSource ending = new();
    private readonly IPEndPoint viewer;

    /// <summary>The entry that is being sent. If the connection is lost meanwhile, it is sent again over the next one.</summary>
    private LogEntry? unsent;

    private RemoteLog(IPEndPoint viewer)
    {
        this.viewer = viewer;
        Log.Written += Enqueue;
        _ = Task.Run(SendAsync);
    }

    /// <summary>Starts to send the log to the viewer in the settings, like "192.168.0.5:2010". Returns null without a valid one.</summary>
    public static RemoteLog? Start()
    {
        string address = ClientSettings.Current.LogViewer;
        if (address.Length == 0) return null;
        // An address without a port is parsed as port 0.
        if (IPEndPoint.TryParse(address, out var viewer) && viewer.Port > 0) return new RemoteLog(viewer);
        Log.Error($"The log can't be sent to {address}: that is not an IP address with a port.");
        return null;
    }

    public void Dispose()
    {
        Log.Written -= Enqueue;
        ending.Cancel();
    }

    /// <summary>Formats an entry as one line. Its texts are encoded as Base64, so that they can't break the format.</summary>
    internal static string FormatEntry(in LogEntry entry)
    {
        string level = entry.Level == LogLevel.Assertion ? "Assert" : $"{entry.Level}";
        return $"CMD_LOG {{\"log\":\"{Encode(entry.Message)}\",\"stack\":\"{Encode(entry.StackTrace)}\",\"type\":\"{Encode(level)}\"}}\r\n";
    }

    private static string Encode(string text) => Convert.ToBase64String(Encoding.UTF8.GetBytes(text));

    private void Enqueue(LogEntry entry) => queue.Writer.TryWrite(entry);

    private async Task SendAsync()
    {
        bool isLogged = false;
        while (!ending.IsCancellationRequested)
        {
            try
            {
                using var socket = new Socket(viewer.AddressFamily, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
                await socket.ConnectAsync(viewer, ending.Token).ConfigureAwait(false);
                await socket.SendAsync(Encoding.UTF8.GetBytes($"CMD_START {Environment.OSVersion.Platform}\r\n"), ending.Token).ConfigureAwait(false);
                isLogged = false;
                await SendAllAsync(socket).ConfigureAwait(false);
                Log.Warning(Disconnected);
            }
            catch (SocketException exception)
            {
                // Logged only once, since it keeps trying to connect.
                if (!isLogged) Log.Warning(NetworkError + exception.Message);
                isLogged = true;
            }
            catch (OperationCanceledException)
            {
                return;
            }

            await Task.Delay(retryDelay).ConfigureAwait(false);
        }
    }

    /// <summary>Sends entries until the viewer disconnects. Each is kept in <see cref="unsent"/> until it has been sent.</summary>
    private async Task SendAllAsync(Socket socket)
    {
        while (unsent is not null || await queue.Reader.WaitToReadAsync(ending.Token).ConfigureAwait(false))
        {
            // The viewer never sends anything, so a readable socket means that it has disconnected.
            if (socket.Poll(0, SelectMode.SelectRead)) return;
            if (unsent is null && queue.Reader.TryRead(out var entry)) unsent = entry;
            if (unsent is not { } sent) continue;
            await socket.SendAsync(Encoding.UTF8.GetBytes(FormatEntry(sent)), ending.Token).ConfigureAwait(false);
            unsent = null;
        }
    }
}
