using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Threading.Channels;
using KX.Const;

namespace KX.DevTools;

/// <summary>Tells a viewer on the developers' network every line of the log. What is logged while it is away waits for it.</summary>
public sealed class RemoteLog : IDisposable
{
    private const string Trouble = "RemoteLog网络错误：";
    private const string Gone = "RemoteLog网络连接已经断开。";

    /// <summary>A game that nobody listens to for hours must not fill the memory.</summary>
    private const int MaxWaiting = 10_000;

    private static readonly TimeSpan pause = TimeSpan.FromSeconds(1);

    private readonly Channel<LogEntry> waiting = Channel.CreateBounded<LogEntry>(new BoundedChannelOptions(MaxWaiting) { FullMode = BoundedChannelFullMode.DropOldest });
    private readonly CancellationTokenSource ending = new();
    private readonly IPEndPoint viewer;

    /// <summary>Taken out of the line, but not yet sent.</summary>
    private LogEntry? next;

    private RemoteLog(IPEndPoint viewer)
    {
        this.viewer = viewer;
        Log.Written += Keep;
        _ = Task.Run(SendAsync);
    }

    /// <summary>Begins when the settings name a viewer, such as "192.168.0.5:2010".</summary>
    public static RemoteLog? Start()
    {
        string address = ClientSettings.Current.LogViewer;
        if (address.Length == 0) return null;
        if (IPEndPoint.TryParse(address, out var viewer)) return new RemoteLog(viewer);
        Log.Error($"The log can't be sent to {address}: that is no address.");
        return null;
    }

    public void Dispose()
    {
        Log.Written -= Keep;
        ending.Cancel();
    }

    /// <summary>One line, in which the text can't break the form.</summary>
    internal static string Write(in LogEntry entry)
    {
        string level = entry.Level == LogLevel.Assertion ? "Assert" : $"{entry.Level}";
        return $"CMD_LOG {{\"log\":\"{Encode(entry.Message)}\",\"stack\":\"{Encode(entry.StackTrace)}\",\"type\":\"{Encode(level)}\"}}\r\n";
    }

    private static string Encode(string text) => Convert.ToBase64String(Encoding.UTF8.GetBytes(text));

    private void Keep(LogEntry entry) => waiting.Writer.TryWrite(entry);

    private async Task SendAsync()
    {
        bool isTold = false;
        while (!ending.IsCancellationRequested)
        {
            try
            {
                using var socket = new Socket(viewer.AddressFamily, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
                await socket.ConnectAsync(viewer, ending.Token).ConfigureAwait(false);
                await socket.SendAsync(Encoding.UTF8.GetBytes($"CMD_START {Environment.OSVersion.Platform}\r\n"), ending.Token).ConfigureAwait(false);
                isTold = false;
                await SendAllAsync(socket).ConfigureAwait(false);
                Log.Warning(Gone);
            }
            catch (SocketException exception)
            {
                // Once is enough: it goes on trying.
                if (!isTold) Log.Warning(Trouble + exception.Message);
                isTold = true;
            }
            catch (OperationCanceledException)
            {
                return;
            }

            await Task.Delay(pause).ConfigureAwait(false);
        }
    }

    /// <summary>Sends line after line until the viewer hangs up. A line goes only when it has been sent.</summary>
    private async Task SendAllAsync(Socket socket)
    {
        while (next is not null || await waiting.Reader.WaitToReadAsync(ending.Token).ConfigureAwait(false))
        {
            // It never says anything, so that there is something to read means that it is gone.
            if (socket.Poll(0, SelectMode.SelectRead)) return;
            if (next is null && waiting.Reader.TryRead(out var entry)) next = entry;
            if (next is not { } sent) continue;
            await socket.SendAsync(Encoding.UTF8.GetBytes(Write(sent)), ending.Token).ConfigureAwait(false);
            next = null;
        }
    }
}
