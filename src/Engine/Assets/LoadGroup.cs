namespace Engine.Assets;

/// <summary>An asset and everything that it refers to, on their way into memory together.</summary>
internal sealed class LoadGroup
{
    private readonly HashSet<AssetEntry> seen = [];
    private readonly List<AssetEntry> entries = [];

    /// <summary>Those whose links are being followed, each with the number of its next one.</summary>
    private readonly Stack<(AssetEntry Entry, int Link)> way = new();

    /// <summary>Keeps what the group relies on from being collected before anybody else refers to it.</summary>
    private readonly List<object> held = [];
    private int created;
    private int filled;

    public LoadGroup(AssetEntry start) => Enter(start);

    public float Progress => way.Count > 0 ? 0 : entries.Count == 0 ? 1 : (created + filled) / (2f * entries.Count);

    /// <summary>Lists what is not there yet, each thing behind those it refers to, and lets other threads begin with it. True when all is listed.</summary>
    public bool Gather(LoadBudget budget)
    {
        while (way.Count > 0)
        {
            if (budget.IsSpent) return false;
            var (entry, link) = way.Pop();
            if (entry.Load is { } load && link < load.Links.Count)
            {
                way.Push((entry, link + 1));
                if (load.Links[link] is { } next) Enter(next);
                continue;
            }

            entries.Add(entry);
            if (!budget.IsUnlimited) entry.Load?.Start();
        }

        return true;
    }

    /// <summary>Goes on until everything is complete, the budget is spent, or only other threads can go on. True when all is complete.</summary>
    public bool Advance(LoadBudget budget)
    {
        if (!Gather(budget)) return false;
        if (budget.IsUnlimited) DecodeNow();

        // All are created before the first is filled, so they may refer to each other in a circle.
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
        way.Push((entry, 0));
    }

    private void DecodeNow()
    {
        for (int i = 1; i < entries.Count; i++) entries[i].Load?.Start();
        foreach (var entry in entries) entry.Load?.DecodeNow();
    }
}
