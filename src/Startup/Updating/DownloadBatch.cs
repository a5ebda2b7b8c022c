using System.Collections.Concurrent;

namespace Startup;

/// <summary>
/// Downloads several files in parallel, and verifies each by its digest. Files that are already at their target paths are not downloaded again.
/// </summary>
/// <remarks>A file that fails is retried after the others, with exponential backoff. All events are raised on background threads.</remarks>
public sealed class DownloadBatch(int maxConcurrent)
{
    private const double FirstPause = 0.25, LongestPause = 30;
    private const double LongestTimeout = 30;

    private readonly ConcurrentQueue<(WantedFile File, int Failures)> waiting = [];
    private readonly CancellationTokenSource end = new();
    private long received;
    private int done;

    /// <summary>Raised when a file is complete at its target path, even if it was there before.</summary>
    public event Action<WantedFile>? Arrived;

    /// <summary>Raised when the server doesn't have a file, which then counts as done. Without a subscriber, the attempt fails.</summary>
    public event Action<WantedFile>? Missing;

    /// <summary>Raised when an attempt for a file has failed, with the reason.</summary>
    public event Action<Exception>? Failed;

    /// <summary>Raised when more bytes of a file have arrived. A handler that blocks slows the download of that file.</summary>
    public event Action<DownloadBatch>? Reading;

    /// <summary>Seconds without progress after which the first attempt for a file fails. Later attempts have more time, up to 30 seconds.</summary>
    public double Timeout { get; init; } = 10;

    /// <summary>Failed attempts for one file after which the whole batch is cancelled.</summary>
    public int MaxFailures { get; init; } = int.MaxValue;

    /// <summary>Whether the batch is paused: files in transfer are completed, but no others started.</summary>
    public bool IsPaused { get; set; }

    public int Count { get; private set; }

    /// <summary>The size of all files in bytes.</summary>
    public long Size { get; private set; }

    /// <summary>The number of files that are complete, or missing on the server.</summary>
    public int Done => Volatile.Read(ref done);

    /// <summary>The progress in bytes, up to <see cref="Size"/>. Includes files that were already there, or that the server doesn't have.</summary>
    public long Received => Interlocked.Read(ref received);

    /// <summary>Adds a file to download. Has to be called before the batch runs.</summary>
    public void Add(WantedFile file)
    {
        waiting.Enqueue((file, 0));
        Count++;
        Size += file.Size;
    }

    /// <summary>
    /// Downloads all files. False when the batch was cancelled, or when a file has failed <see cref="MaxFailures"/> times. Throws instead if the
    /// last of these failures was due to a full or read-only disk.
    /// </summary>
    public async Task<bool> Run()
    {
        await Task.WhenAll(Enumerable.Range(0, Math.Min(maxConcurrent, Count)).Select(_ => Task.Run(Work)));
        return !end.IsCancellationRequested;
    }

    /// <summary>Cancels the batch, including files in transfer. It can't run again.</summary>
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
            // The batch was cancelled.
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
            Failed?.Invoke(exception);
            if (failures + 1 < MaxFailures) return false;
            Stop();
            if (FileProblem.IsLasting(exception)) throw;
            return false;
        }

        void Count(long more)
        {
            sofar += more;
            Interlocked.Add(ref received, more);
        }
    }

    /// <summary>
    /// Downloads one file. False when the server doesn't have it and <see cref="Missing"/> has a subscriber. Any other failure throws an
    /// <see cref="IOException"/>.
    /// </summary>
    /// <param name="failures">The number of earlier attempts for the file.</param>
    /// <param name="count">Receives the number of bytes that have arrived in this attempt.</param>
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
        if (!Digest.Matches(file.Target, file.Digest)) throw new IOException("The digest of the downloaded file is wrong.");
        return true;
    }
}
