using System.Collections;
using Engine.Assets;

namespace Framework;

/// <summary>A task that opens a bundle after its dependencies.</summary>
public class BundleTask : BaseTask
{
    /// <summary>The bundles whose dependencies are being resolved, to break cycles.</summary>
    private static readonly Stack<string> loadStack = [];

    /// <summary>The operation that opens the file; null before and afterwards.</summary>
    private Operation<Bundle>? bundleRequest;

    /// <summary>The dependencies, held as long as this bundle is open.</summary>
    public BaseRequest[] dependiences = [];

    public static BundleTask Create(string path) => new() { path = path };

    public Bundle? bundle => (res as Bundle).OrNull();

    public override float progress => isDone ? 1 : dependiences.Length == 0 ? 0 : dependiences.Average(static needed => needed.progress);

    /// <summary>Returns the error of the first dependency that could not be opened; empty without one.</summary>
    public string GetDependenciesError()
    {
        foreach (var needed in dependiences)
            if (needed.isError) return needed.error;
        return "";
    }

    public override IEnumerator LoadAsync()
    {
        LoadDependices();
        yield return new WaitAll(dependiences);
        if (GetDependenciesError() is { Length: > 0 } problem)
        {
            SetError(problem);
            yield break;
        }

        bundleRequest = BundleManager.LoadFromFileAsync(path);
        if (bundleRequest is not null) yield return bundleRequest;
        var opened = bundleRequest?.Result;
        bundleRequest = null;
        SetBundle(opened);
    }

    public override void Destroy()
    {
        var closing = bundle;
        base.Destroy();
        if (closing) closing.UnloadGently();

        // Opening a file can't be cancelled, so the bundle is closed as soon as it is open.
        if (bundleRequest is { } opening) opening.Completed += static opened => (opened.Result as Bundle).OrNull()?.UnloadGently();
        bundleRequest = null;
        foreach (var needed in dependiences) needed.Dispose();
        dependiences = [];
    }

    private void SetBundle(Bundle? bundle)
    {
        if (bundle) SetDone(bundle);
        else SetError("file not exist");
    }

    private void LoadDependices()
    {
        string[] names = BundleManager.manifest.OrNull()?.DependenciesOf(path) ?? [];
        if (names.Length == 0) return;
        loadStack.Push(path);
        try
        {
            dependiences = [.. names.Where(static name => !loadStack.Contains(name)).Select(name => BundleManager.Load(name, async: !IsUrgent))];
        }
        finally
        {
            loadStack.Pop();
        }
    }
}
