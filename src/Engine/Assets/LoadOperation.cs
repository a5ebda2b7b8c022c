namespace Engine.Assets;

/// <summary>A loading operation that the <see cref="LoadQueue"/> continues in each frame.</summary>
internal abstract class LoadOperation<T> : Operation<T>, ILoading where T : class
{
    /// <summary>The time budget of the call that starts a load, in milliseconds. It is enough for most loads to begin decoding at once.</summary>
    protected const double InitialBudget = 0.5;

    /// <summary>Whether a step of the load is running. Calls from callbacks of that step must not start another one.</summary>
    protected bool IsAdvancing { get; private set; }

    /// <summary>Completes the load synchronously. Does nothing when called by a step of this load, such as a hook of a loaded object.</summary>
    public sealed override void Finish()
    {
        while (!IsDone && !IsAdvancing) Advance(LoadBudget.Unlimited);
    }

    public void Advance(LoadBudget budget)
    {
        if (IsAdvancing) return;
        IsAdvancing = true;
        try
        {
            Continue(budget);
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            Fail(exception.Message);
        }
        finally
        {
            IsAdvancing = false;
        }
    }

    /// <summary>Continues until the load is done or the budget is spent. Must complete it if the budget is unlimited.</summary>
    protected abstract void Continue(LoadBudget budget);
}

/// <summary>Loads an asset with its dependencies.</summary>
internal sealed class AssetOperation : LoadOperation<EngineObject>
{
    private readonly AssetEntry? entry;
    private readonly LoadGroup? group;

    public AssetOperation(AssetEntry? entry, string otherwise)
    {
        this.entry = entry;
        if (entry is null) Fail(otherwise);
        else if (entry.Asset is { } asset) Succeed(asset);
        else
        {
            group = new LoadGroup(entry);
            group.Gather(LoadBudget.OfMilliseconds(InitialBudget));
            LoadQueue.Add(this);
        }
    }

    public override float Progress => IsDone ? 1 : group!.Progress * 0.99f;

    protected override void Continue(LoadBudget budget)
    {
        if (!group!.Advance(budget)) return;
        if (entry!.Bundle.IsClosed) Fail($"{entry}: its bundle was closed meanwhile.");
        else if (entry.Asset is { } asset) Succeed(asset);
        else Fail($"{entry} can't be loaded.");
    }
}
