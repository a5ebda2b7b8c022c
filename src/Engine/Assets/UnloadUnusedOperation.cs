namespace Engine.Assets;

/// <summary>Lets the collector decide which loaded assets are still in use: bundles let go of all, and take hold again of those that remain.</summary>
internal sealed class UnloadUnusedOperation : LoadOperation<object>
{
    private readonly AssetEntry[] loosened;
    private readonly Task collecting;

    public UnloadUnusedOperation()
    {
        loosened = [.. AssetStore.OpenBundles.SelectMany(static bundle => bundle.All())];
        foreach (var entry in loosened) entry.Loosen();
        collecting = Task.Run(static () => GC.Collect());
        LoadQueue.Add(this);
    }

    protected override void Continue(LoadBudget budget)
    {
        if (budget.IsUnlimited) collecting.Wait();
        if (!collecting.IsCompleted) return;
        foreach (var entry in loosened) entry.Hold();
        Succeed();
    }
}
