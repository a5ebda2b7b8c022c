namespace Engine.Assets;

/// <summary>Unloads unused assets by a garbage collection. Meanwhile, the bundles have only weak references to their assets.</summary>
internal sealed class UnloadUnusedOperation : LoadOperation<object>
{
    private readonly AssetEntry[] entries;
    private readonly Task collecting;

    public UnloadUnusedOperation()
    {
        entries = [.. AssetStore.OpenBundles.SelectMany(static bundle => bundle.All())];
        foreach (var entry in entries) entry.MakeWeak();
        collecting = Task.Run(static () => GC.Collect());
        LoadQueue.Add(this);
    }

    protected override void Continue(LoadBudget budget)
    {
        if (budget.IsUnlimited) collecting.Wait();
        if (!collecting.IsCompleted) return;
        foreach (var entry in entries) entry.MakeStrong();
        Succeed();
    }
}
