namespace Framework;

/// <summary>Releases unused load tasks: once a second, or all of them on demand.</summary>
/// <remarks>Failed tasks are removed even if they are in use, so that the next request tries again.</remarks>
internal sealed class UnusedTaskCollector<TKey, TTask>(Dictionary<TKey, TTask> taskes) where TKey : notnull where TTask : BaseTask
{
    private const float updateCacheInterval = 1;

    private readonly List<TKey> removeTaskes = [];
    private double lastUpdateCache;

    /// <summary>Releases failed load tasks, and unused ones whose cache time is over. Runs at most once a second.</summary>
    /// <param name="force">Whether to run now, and to ignore cache times.</param>
    public void Run(bool force)
    {
        double now = Time.GameTime;
        if (!force && now < lastUpdateCache + updateCacheInterval) return;
        lastUpdateCache = now;

        foreach (var (key, task) in taskes)
            if (task.isError || (task.refCount <= 1 && (force || !task.IsCached))) removeTaskes.Add(key);

        // Dependencies that only these tasks held are unused now too. The next run releases them.
        foreach (var key in removeTaskes)
            if (taskes.Remove(key, out var task) && task.refCount > 0) task.Release();
        removeTaskes.Clear();
    }
}
