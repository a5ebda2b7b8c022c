namespace Engine.Assets;

/// <summary>Destroys the loaded assets of a closed bundle, a few in each frame.</summary>
internal sealed class AssetRemoval(Bundle bundle) : ILoading
{
    private readonly Queue<EngineObject> assets = new(bundle.All().Select(static entry => entry.Asset).OfType<EngineObject>());

    public bool IsDone => assets.Count == 0;

    public void Advance(LoadBudget budget)
    {
        while (!budget.IsSpent && assets.TryDequeue(out var asset)) EngineObject.DestroyNow(asset);
    }
}
