/*
 * Reads a bundle file in a background task, then registers the bundle in Continue, which the load
 * queue calls. A path that is already open succeeds in the constructor and is never queued.
 */
namespace Engine.Assets;

/// <summary>Opens a bundle file on a background thread.</summary>
internal sealed class BundleOperation : LoadOperation<Bundle>
{
    private readonly string path;
    private readonly Task<BundleFile>? opening;

    public BundleOperation(string path)
    {
        this.path = path;
        if (AssetStore.FindOpen(path) is { } open)
        {
            Succeed(open);
            return;
        }

        opening = Task.Run(() => BundleFile.Open(path));
        LoadQueue.Add(this);
    }

    protected override void Continue(LoadBudget budget)
    {
        // With an unlimited budget it goes on and blocks below until the task ends.
        if (!opening!.IsCompleted && !budget.IsUnlimited) return;
        try
        {
            // Rethrows the task's own exception, not an AggregateException, so the filter below
            // sees the real type.
            var file = opening.GetAwaiter().GetResult();

            // The bundle may have been opened by another call in the meantime.
            if (AssetStore.FindOpen(path) is not { } open) Succeed(AssetStore.Add(path, file));
            else
            {
                file.Dispose();
                Succeed(open);
            }
        }
        catch (Exception exception) when (AssetStore.IsAboutTheFile(exception))
        {
            Fail(AssetStore.ReportUnreadable(path, exception));
        }
    }
}
