using System.Collections.Concurrent;
using System.Text;

namespace GameServer;

/// <summary>Writes log lines on a thread of its own, so that neither a full disk nor a paused terminal stops the server.</summary>
/// <remarks>Lines that can't be written are dropped, and the next written line reports their number. Any thread may write lines.</remarks>
internal sealed class LogWriter : IDisposable
{
    /// <summary>The maximum of lines that wait while the output is blocked. Further ones are dropped.</summary>
    private const int QueueSize = 1000;

    /// <summary>The maximum time for writing the remaining lines when the server shuts down.</summary>
    private static readonly TimeSpan shutdownTimeout = TimeSpan.FromSeconds(1);

    private readonly BlockingCollection<string> lines = new(QueueSize);
    private readonly Stream output;
    private readonly Thread thread;
    private int missing;

    public LogWriter(Stream output)
    {
        this.output = output;
        thread = new Thread(WriteLines) { IsBackground = true, Name = "Log" };
        thread.Start();
    }

    public void Write(string line)
    {
        if (!lines.TryAdd($"{DateTime.Now:HH:mm:ss} {line}\n")) Omit();
    }

    /// <summary>Counts a line that the caller has left out: the next written line reports it as missing.</summary>
    public void Omit() => Interlocked.Increment(ref missing);

    public void Dispose()
    {
        lines.CompleteAdding();
        thread.Join(shutdownTimeout);
    }

    private void WriteLines()
    {
        // A full disk may have cut off the last line.
        string end = "";
        foreach (string line in lines.GetConsumingEnumerable())
        {
            int count = Interlocked.Exchange(ref missing, 0);
            try
            {
                output.Write(Encoding.UTF8.GetBytes(count == 0 ? line : $"{end}Lines missing here: {count}.\n{line}"));
                end = "";
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
            {
                Interlocked.Add(ref missing, count + 1);
                end = "\n";
            }
        }
    }
}
