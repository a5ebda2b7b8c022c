namespace Engine.Assets;

/// <summary>An operation that the <see cref="LoadQueue"/> carries on, frame by frame.</summary>
internal abstract class LoadOperation<T> : Operation<T>, ILoading where T : class
{
    /// <summary>Milliseconds that a load may take where it is begun: enough for most to set out at once.</summary>
    protected const double FirstMoment = 0.5;

    /// <summary>It takes a step right now, in which others may call it.</summary>
    protected bool IsAdvancing { get; private set; }

    /// <summary>What is loaded may itself ask for the end, from its first hook: it is about to come.</summary>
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

    /// <summary>Goes on until the end, or until the budget is spent. Must end when that is unlimited.</summary>
    protected abstract void Continue(LoadBudget budget);
}

/// <summary>Loads an asset with everything it refers to.</summary>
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
            group.Gather(LoadBudget.OfMilliseconds(FirstMoment));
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
