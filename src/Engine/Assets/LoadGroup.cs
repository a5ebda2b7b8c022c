namespace Engine.Assets;

/// <summary>The joint loading of an asset and all its dependencies.</summary>
internal sealed class LoadGroup
{
    private readonly HashSet<AssetEntry> seen = [];
    private readonly List<AssetEntry> entries = [];

    /// <summary>A depth-first traversal: the entries whose references are being followed, each with the index of its next reference.</summary>
    private readonly Stack<(AssetEntry Entry, int Link)> traversal = new();

    /// <summary>References to loaded dependencies, which prevent their garbage collection until the group is complete.</summary>
    private readonly List<object> held = [];
    private int created;
    private int filled;

    public LoadGroup(AssetEntry start) => Enter(start);

    public float Progress => traversal.Count > 0 ? 0 : entries.Count == 0 ? 1 : (created + filled) / (2f * entries.Count);

    /// <summary>
    /// Lists the assets to load, dependencies first. Unless the budget is unlimited, also starts decoding them in the background. Returns true when
    /// the list is complete.
    /// </summary>
    public bool Gather(LoadBudget budget)
    {
        while (traversal.Count > 0)
        {
            if (budget.IsSpent) return false;
            var (entry, link) = traversal.Pop();
            if (entry.Load is { } load && link < load.Links.Count)
            {
                traversal.Push((entry, link + 1));
                if (load.Links[link] is { } next) Enter(next);
                continue;
            }

            entries.Add(entry);
            if (!budget.IsUnlimited) entry.Load?.Start();
        }

        return true;
    }

    /// <summary>Continues the load within the time budget. Returns true when it is complete.</summary>
    public bool Advance(LoadBudget budget)
    {
        if (!Gather(budget)) return false;
        if (budget.IsUnlimited) DecodeNow();

        // All assets are created before the first one is filled, so circular references are possible.
        for (; created < entries.Count; created++)
        {
            if (budget.IsSpent || entries[created].Load is { IsDecoded: false }) return false;
            entries[created].Load?.Create();
        }

        for (; filled < entries.Count; filled++)
        {
            if (budget.IsSpent || entries[filled].Load?.Fill(budget) == false) return false;
        }

        foreach (var entry in entries) entry.EndLoad();
        return true;
    }

    private void Enter(AssetEntry entry)
    {
        if (entry.Asset is { } loaded) held.Add(loaded);
        if (entry.IsBroken || entry.Asset || !seen.Add(entry)) return;
        entry.Load ??= entry.EarlyLoad ?? new AssetLoad(entry, AssetStore.Resolve(entry));
        held.Add(entry.Load);
        traversal.Push((entry, 0));
    }

    private void DecodeNow()
    {
        for (int i = 1; i < entries.Count; i++) entries[i].Load?.Start();
        foreach (var entry in entries) entry.Load?.DecodeNow();
    }
}
