using System.Collections.Concurrent;

namespace Engine.Loop;

/// <summary>The way back from other threads: what is posted runs on the main thread at the start of the next frame.</summary>
public static class MainThread
{
    private static readonly ConcurrentQueue<Action> posted = new();
    private static readonly int id = Environment.CurrentManagedThreadId;

    /// <summary>True on the thread that first touched the loop, which is the one that runs the game.</summary>
    public static bool IsCurrent => Environment.CurrentManagedThreadId == id;

    public static void Post(Action action) => posted.Enqueue(action);

    /// <summary>Runs what was there when it began; what those actions post waits for the next frame.</summary>
    internal static void RunPosted()
    {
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
