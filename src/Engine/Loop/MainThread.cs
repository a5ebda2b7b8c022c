using System.Collections.Concurrent;

namespace Engine.Loop;

/// <summary>The main-thread dispatcher: runs actions posted by other threads at the start of the next frame.</summary>
public static class MainThread
{
    private static readonly ConcurrentQueue<Action> posted = new();
    private static int id = Environment.CurrentManagedThreadId;

    /// <summary>
    /// Whether the caller is on the main thread: the thread that runs the frames. Before the first frame, it is the thread that
    /// first used this class.
    /// </summary>
    public static bool IsCurrent => Environment.CurrentManagedThreadId == id;

    public static void Post(Action action) => posted.Enqueue(action);

    /// <summary>Runs the actions posted so far. Actions that these post wait for the next frame.</summary>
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
