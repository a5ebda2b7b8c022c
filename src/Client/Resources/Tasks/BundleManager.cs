using Engine.Assets;
using KX.Core;

namespace Framework;

/// <summary>The open bundles, shared by reference count. Each holds its dependencies; unused ones are closed.</summary>
public static class BundleManager
{
    public static readonly Dictionary<string, BundleTask> taskes = [];

    private static readonly UnusedTaskCollector<string, BundleTask> sweep = new(taskes);

    static BundleManager() => Facade.Over += taskes.Clear;

    /// <summary>Lists the dependencies of each bundle. While it is null, bundles are opened without dependencies.</summary>
    public static BundleManifest? manifest { get; private set; }

    // ---- The manifest ----------------------------------------------------------------------------------------

    public static void LoadManifest(string bundleManifest)
    {
        if (LoadFromFile(bundleManifest) is not { } bundle)
        {
            Log.Error($"There is no bundle manifest at {GetBundlePathForLoadFromFile(bundleManifest)}.");
            return;
        }

        manifest = bundle.Load<BundleManifest>("assetbundlemanifest");
        bundle.Unload(withAssets: false);
    }

    public static void UnloadManifests()
    {
        EngineObject.DestroyNow(manifest);
        manifest = null;
    }

    // ---- Names -----------------------------------------------------------------------------------------------

    /// <summary>
    /// Returns the bundle that contains an asset, and the asset's name. "ui/atlas:Icon" is Icon in "ui/atlas.bundle"; "fx/Fire.asset" is Fire in
    /// "fx/fire.asset.bundle".
    /// </summary>
    public static string FindBundle(string path, out string assetName)
    {
        int colon = path.IndexOf(':');
        assetName = colon < 0 ? Path.GetFileNameWithoutExtension(path) : path[(colon + 1)..];
        return FindBundle(path);
    }

    /// <summary>Returns the name of a bundle, from its own path or that of an asset in it; empty for an empty path.</summary>
    public static string FindBundle(string path)
    {
        int colon = path.IndexOf(':');
        if (colon >= 0) path = path[..colon];
        if (path.Length == 0) return "";
        return (path.EndsWith(ResourceManager.bundleExt, StringComparison.Ordinal) ? path : path + ResourceManager.bundleExt).ToLowerInvariant();
    }

    internal static string GetBundlePathForLoadFromFile(string name) => ResourceManager.getBundlePathFunc(name);

    // ---- Bundles ---------------------------------------------------------------------------------------------

    internal static Bundle? LoadFromFile(string name)
    {
        string path = GetBundlePathForLoadFromFile(name);
        return File.Exists(path) ? AssetStore.OpenBundle(path) : null;
    }

    /// <summary>Opens a bundle asynchronously by its name; null when the file doesn't exist.</summary>
    public static Operation<Bundle>? LoadFromFileAsync(string name)
    {
        string path = GetBundlePathForLoadFromFile(name);
        return File.Exists(path) ? AssetStore.OpenBundleAsync(path) : null;
    }

    public static BaseRequest Load(string name, bool async)
    {
        bool isNew = !taskes.TryGetValue(name, out var task);
        if (isNew) taskes.Add(name, task = BundleTask.Create(name));

        // The request retains the task during the load: callbacks that run meanwhile may clear the memory.
        var request = new BaseRequest(task!);
        if (isNew) task!.Load(async);
        else if (!async) task!.WaitForLoad();
        return request;
    }

    internal static BundleTask? FindTask(string name) => taskes.GetValueOrDefault(name);

    public static void Update() => sweep.Run(force: false);

    /// <summary>Closes all unused bundles. Dependencies that only they used are closed a second later.</summary>
    public static void ClearMemory() => sweep.Run(force: true);
}
