using System.Collections.Concurrent;

namespace Engine.Loop;

/// <summary>The way back from other threads: what is posted runs on the main thread at the start of the next frame.</summary>
public static class MainThread
{
    private static readonly ConcurrentQueue<Action> posted = new();
    private static int id = Environment.CurrentManagedThreadId;

    /// <summary>True on the thread that runs the frames; before the first one, on the thread that asked first.</summary>
    public static bool IsCurrent => Environment.CurrentManagedThreadId == id;

    public static void Post(Action action) => posted.Enqueue(action);

    /// <summary>Runs what was there when it began; what those actions post waits for the next frame.</summary>
    internal static void RunPosted()
    {
        id = Environment.CurrentManagedThreadId;
        for (int left = posted.Count; left > 0 && posted.TryDequeue(out var action); left--)
        {
            try
            {
                action();
            }
            catch (Exception exception)
            {
                Log.Exception(exception);
            }
        }
    }
}
