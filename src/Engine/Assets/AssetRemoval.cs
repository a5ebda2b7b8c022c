namespace Engine.Assets;

/// <summary>Destroys what a closed bundle had loaded, a few assets in each frame.</summary>
internal sealed class AssetRemoval(Bundle bundle) : ILoading
{
    private readonly Queue<EngineObject> assets = new(bundle.All().Select(static entry => entry.Asset).OfType<EngineObject>());

    public bool IsDone => assets.Count == 0;

    public void Advance(LoadBudget budget)
    {
        while (!budget.IsSpent && assets.TryDequeue(out var asset)) EngineObject.DestroyNow(asset);
    }
}
