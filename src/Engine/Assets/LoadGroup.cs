namespace Engine.Assets;

/// <summary>An asset and everything that it refers to, on their way into memory together.</summary>
internal sealed class LoadGroup
{
    private readonly HashSet<AssetEntry> seen = [];
    private readonly List<AssetEntry> entries = [];

    /// <summary>Keeps what the group relies on from being collected before anybody else refers to it.</summary>
    private readonly List<object> held = [];
    private int created;
    private int filled;

    public LoadGroup(AssetEntry start) => Gather(start);

    public float Progress => entries.Count == 0 ? 1 : entries.Average(static entry => entry.Load?.Progress ?? 1);

    /// <summary>Lets other threads begin with their part.</summary>
    public void Start()
    {
        foreach (var entry in entries) entry.Load?.Start();
    }

    /// <summary>Goes on until everything is complete, the budget is spent, or only other threads can go on. True when all is complete.</summary>
    public bool Advance(LoadBudget budget)
    {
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

    private void DecodeNow()
    {
        for (int i = 1; i < entries.Count; i++) entries[i].Load?.Start();
        foreach (var entry in entries) entry.Load?.DecodeNow();
    }

    /// <summary>Lists what is not there yet, each thing behind those it refers to.</summary>
    private void Gather(AssetEntry entry)
    {
        if (entry.Asset is { } loaded) held.Add(loaded);
        if (entry.IsBroken || entry.Asset || !seen.Add(entry)) return;
        entry.Load ??= new AssetLoad(entry, AssetStore.Resolve(entry));
        held.Add(entry.Load);
        foreach (var link in entry.Load.Links)
            if (link is not null) Gather(link);
        entries.Add(entry);
    }
}
