namespace Framework;

/// <summary>Lets go of the loads that nobody uses any more: once a second, or all of them on demand.</summary>
/// <remarks>Those that failed are forgotten whoever holds them, so that the next one who asks has another try.</remarks>
internal sealed class UnusedTaskCollector<TKey, TTask>(Dictionary<TKey, TTask> taskes) where TKey : notnull where TTask : BaseTask
{
    private const float updateCacheInterval = 1;

    private readonly List<TKey> removeTaskes = [];
    private double lastUpdateCache;

    /// <param name="force">Sweep now, and also what was to be kept for a while.</param>
    public void Run(bool force)
    {
        double now = Time.GameTime;
        if (!force && now < lastUpdateCache + updateCacheInterval) return;
        lastUpdateCache = now;

        foreach (var (key, task) in taskes)
            if (task.isError || (task.refCount <= 1 && (force || !task.IsCached))) removeTaskes.Add(key);

        // What only these needed is free now too, and goes with the next sweep.
        foreach (var key in removeTaskes)
            if (taskes.Remove(key, out var task) && task.refCount > 0) task.Release();
        removeTaskes.Clear();
    }
}
