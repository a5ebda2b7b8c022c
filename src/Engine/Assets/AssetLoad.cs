namespace Engine.Assets;

/// <summary>The loading of a single asset, from its serialized data to the object.</summary>
internal sealed class AssetLoad
{
    private readonly AssetEntry entry;
    private readonly AssetEntry?[] links;
    private readonly Task<object?> decoding;
    [BareReference] private EngineObject? asset;
    private bool isFilled;

    /// <summary>Creates the load of an asset, without starting it.</summary>
    /// <param name="links">The entries of the assets that this one refers to, with null for missing ones.</param>
    public AssetLoad(AssetEntry entry, AssetEntry?[] links)
    {
        this.entry = entry;
        this.links = links;
        decoding = new Task<object?>(Decode);
    }

    public IReadOnlyList<AssetEntry?> Links => links;

    public bool IsDecoded => decoding.IsCompleted;

    /// <summary>The asset, which may not be complete yet; null before it is created, or if that failed and there is no placeholder.</summary>
    public EngineObject? Asset => asset;

    public void Start()
    {
        if (decoding.Status == TaskStatus.Created) decoding.Start(TaskScheduler.Default);
    }

    /// <summary>Decodes the asset's data on the calling thread, or waits for the thread that already does.</summary>
    public void DecodeNow()
    {
        if (decoding.Status == TaskStatus.Created) decoding.RunSynchronously(TaskScheduler.Default);
        else decoding.Wait();
    }

    public void Create()
    {
        if (asset is not null) return;
        using var region = Profiler.Region(entry.Name);
        try
        {
            if (decoding.Result is { } decoded) asset = entry.Kind.CreateAny(decoded, FindLinks());
        }
        catch (Exception exception)
        {
            Report(exception);
        }

        isFilled = asset is null;
        asset ??= entry.Kind.CreateAnyStandIn();

        // The names of built-in resources are paths.
        if (asset is not null && !entry.Kind.NamesItself) asset.Name = Path.GetFileName(entry.Name);
    }

    /// <summary>Continues to set the asset's references and values, until the budget is spent. Returns whether the asset is complete.</summary>
    public bool Fill(LoadBudget budget)
    {
        if (isFilled) return true;
        using var region = Profiler.Region(entry.Name);
        try
        {
            isFilled = entry.Kind.FillAny(asset!, decoding.Result!, FindLinks(), budget);
        }
        catch (Exception exception)
        {
            Report(exception);
            isFilled = true;
        }

        return isFilled;
    }

    private object? Decode()
    {
        try
        {
            return entry.Kind.DecodeAny(new AssetData(entry.Read(), entry.Name, entry.ToString()));
        }
        catch (Exception exception)
        {
            if (!entry.Bundle.IsClosed) Report(exception);
            return null;
        }
    }

    private AssetLinks FindLinks() => new(Array.ConvertAll(links, static link => link?.Load is { } load ? load.Asset : link?.Asset));

    private void Report(Exception exception)
    {
        Log.Error($"{entry} can't be loaded: {exception.Message}");
        AssetStore.UnreadableFiles.Enqueue(entry.Bundle.Path);
    }
}
