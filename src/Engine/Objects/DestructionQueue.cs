namespace Engine.Objects;

/// <summary>Objects to be destroyed at the end of the frame or after a delay.</summary>
internal static class DestructionQueue
{
    private static readonly List<(EngineObject Target, double DueTime)> waiting = [];

    public static void Add(EngineObject target, float delay) =>
        waiting.Add((target, delay > 0 ? Time.GameTime + delay : double.MinValue));

    /// <summary>Destroys all objects that are due, including those that are added without a delay meanwhile.</summary>
    public static void Run()
    {
        int kept = 0;
        for (int i = 0; i < waiting.Count; i++)
        {
            var entry = waiting[i];
            if (entry.DueTime <= Time.GameTime) ErrorIsolation.Run(entry.Target, EngineObject.DestroyNow);
            else waiting[kept++] = entry;
        }

        waiting.RemoveRange(kept, waiting.Count - kept);
    }

    public static void Clear() => waiting.Clear();
}
