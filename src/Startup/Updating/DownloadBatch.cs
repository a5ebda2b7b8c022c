using System.Collections.Concurrent;

namespace Startup;

/// <summary>Downloads files, some at once, and checks each by its digest. Those that are in their places already are not fetched again.</summary>
/// <remarks>A file that fails goes to the end of the row, and waits longer each time. All events are told by the threads that read.</remarks>
public sealed class DownloadBatch(int atOnce)
{
    private const double FirstPause = 0.25, LongestPause = 30;
    private const double LongestTimeout = 30;

    private readonly ConcurrentQueue<(WantedFile File, int Failures)> waiting = [];
    private readonly CancellationTokenSource end = new();
    private long received;
    private int done;

    /// <summary>A file is whole, and in its place.</summary>
    public event Action<WantedFile>? Arrived;

    /// <summary>The server has no such file. When somebody listens, it counts as done; else it is a failure like any other.</summary>
    public event Action<WantedFile>? Missing;

    /// <summary>More bytes have come. While the listener holds the thread up, that file gets no further.</summary>
    public event Action<DownloadBatch>? Reading;

    /// <summary>Seconds of silence that end the first attempt; later ones are given more.</summary>
    public double Timeout { get; init; } = 10;

    /// <summary>When one file has failed as often, all end.</summary>
    public int MaxFailures { get; init; } = int.MaxValue;

    /// <summary>Files on their way arrive, but no others are begun.</summary>
    public bool IsPaused { get; set; }

    public int Count { get; private set; }

    /// <summary>Bytes of all files.</summary>
    public long Size { get; private set; }

    /// <summary>Files that are there.</summary>
    public int Done => Volatile.Read(ref done);

    /// <summary>Bytes that are there.</summary>
    public long Received => Interlocked.Read(ref received);

    /// <summary>To be called before the batch runs.</summary>
    public void Add(WantedFile file)
    {
        waiting.Enqueue((file, 0));
        Count++;
        Size += file.Size;
    }

    /// <summary>Fetches all. False when it gave up; a disk that can't be written is an exception then.</summary>
    public async Task<bool> Run()
    {
        await Task.WhenAll(Enumerable.Range(0, Math.Min(atOnce, Count)).Select(_ => Task.Run(Work)));
        return !end.IsCancellationRequested;
    }

    /// <summary>Gives up, also what is on its way.</summary>
    public void Stop() => end.Cancel();

    private async Task Work()
    {
        try
        {
            while (!end.IsCancellationRequested && waiting.TryDequeue(out var next))
            {
                while (IsPaused) await Task.Delay(50, end.Token);
                if (await TryFetch(next.File, next.Failures)) continue;
                await Task.Delay(TimeSpan.FromSeconds(Math.Min(LongestPause, FirstPause * Math.Pow(2, next.Failures))), end.Token);
                waiting.Enqueue((next.File, next.Failures + 1));
            }
        }
        catch (OperationCanceledException)
        {
            // Somebody gave up.
        }
    }

    private async Task<bool> TryFetch(WantedFile file, int failures)
    {
        long sofar = 0;
        try
        {
            if (Digest.Matches(file.Target, file.Digest)) Count(file.Size);
            else if (!await Fetch(file, failures, now => Count(now - sofar)))
            {
                Count(file.Size - sofar);
                Missing!(file);
                Interlocked.Increment(ref done);
                return true;
            }

            Arrived?.Invoke(file);
            Interlocked.Increment(ref done);
            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Count(-sofar);
            if (end.IsCancellationRequested) return false;
            Log.Warning($"{file.Name} did not arrive: {exception.Message}");
            if (failures + 1 < MaxFailures) return false;
            Stop();
            if (FileProblem.IsLasting(exception.InnerException ?? exception)) throw;
            return false;
        }

        void Count(long more)
        {
            sofar += more;
            Interlocked.Add(ref received, more);
        }
    }

    /// <summary>False when the server has no such file, and somebody wants to know.</summary>
    private async Task<bool> Fetch(WantedFile file, int failures, Action<long> count)
    {
        using var call = WebCall.Get(file.Address);
        using var givenUp = end.Token.Register(call.Abort);
        call.SaveTo = file.Target;
        call.Timeout = Math.Min(LongestTimeout, Timeout * (1 + failures));
        if (file.Size > 0) call.MaxBytes = file.Size;
        call.Received += (now, _) =>
        {
            count(now);
            Reading?.Invoke(this);
        };
        string? error = await call.SendAsync();
        if (call.Status == 404 && Missing is not null) return false;
        if (error is not null) throw new IOException(error, call.Cause);
        if (!Digest.Matches(file.Target, file.Digest)) throw new IOException("It is not the file of the list.");
        return true;
    }
}
