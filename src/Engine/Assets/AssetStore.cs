using System.Collections.Concurrent;
using Engine.Graphics;

namespace Engine.Assets;

/// <summary>The open asset bundles and their loaded assets.</summary>
public static class AssetStore
{
    /// <summary>The file name of the bundle that comes with the program. It is opened on first use.</summary>
    public const string BuiltInName = "built-in.bundle";

    private static readonly Dictionary<string, Bundle> byPath = new(StringComparer.Ordinal);
    private static readonly Dictionary<string, Bundle> byName = new(StringComparer.OrdinalIgnoreCase);
    private static bool builtInIsMissing;

    private static string BuiltInPath => Path.Combine(Folders.Packaged, BuiltInName);

    public static IReadOnlyCollection<Bundle> OpenBundles => byPath.Values;

    /// <summary>
    /// The paths of bundle files that are missing or have content that couldn't be loaded, once for each error. Any thread may add to it. The game
    /// dequeues them, and checks whether the files are damaged.
    /// </summary>
    public static ConcurrentQueue<string> UnreadableFiles { get; } = [];

    /// <summary>The time budget for background loading, in milliseconds per frame.</summary>
    public static double LoadTimePerFrame { get; set; } = 2.5;

    // ---- Bundles ---------------------------------------------------------------------------------------------

    /// <summary>
    /// Opens a bundle file. If it is already open, only increases its reference count: each call needs its own unload. Logs an error and returns
    /// null when the file can't be read.
    /// </summary>
    public static Bundle? OpenBundle(string path)
    {
        path = Path.GetFullPath(path);
        if (FindOpen(path) is { } open) return open;
        using var region = Profiler.Region("Open bundle");
        try
        {
            return Add(path, BundleFile.Open(path));
        }
        catch (Exception exception) when (IsAboutTheFile(exception))
        {
            ReportUnreadable(path, exception);
            return null;
        }
    }

    /// <summary>Opens a bundle file like <see cref="OpenBundle"/>, but reads it on a background thread.</summary>
    public static Operation<Bundle> OpenBundleAsync(string path) => new BundleOperation(Path.GetFullPath(path));

    /// <summary>Returns the open bundle with a name, by which other bundles refer to it, or null. Opens the built-in one if needed.</summary>
    public static Bundle? FindBundle(string name)
    {
        if (byName.TryGetValue(name, out var bundle)) return bundle;
        return name.Equals(BuiltInName, StringComparison.OrdinalIgnoreCase) ? OpenBuiltIn() : null;
    }

    // ---- Assets ----------------------------------------------------------------------------------------------

    /// <summary>Loads a built-in resource synchronously, by its path without an extension: "Prefabs/UICanvas". Null if there is none.</summary>
    public static T? LoadBuiltIn<T>(string path) where T : EngineObject => FindBundle(BuiltInName).OrNull()?.Load<T>(path);

    /// <summary>Unloads all assets that are no longer referenced, including their graphics memory.</summary>
    public static Operation UnloadUnused() => new UnloadUnusedOperation();

    // ---- For this folder -------------------------------------------------------------------------------------

    internal static Bundle? FindOpen(string path)
    {
        var bundle = byPath.GetValueOrDefault(path);
        bundle?.CountOpening();
        return bundle;
    }

    internal static Bundle Add(string path, BundleFile file)
    {
        var bundle = AssetPreloader.Take(path, file) ?? new Bundle(path, file);
        byPath.Add(path, bundle);
        byName[bundle.Name] = bundle;
        return bundle;
    }

    internal static void Forget(Bundle bundle)
    {
        byPath.Remove(bundle.Path);
        if (byName.GetValueOrDefault(bundle.Name) != bundle) return;

        // An older file of the same bundle may still be open. The name then refers to that one again.
        byName.Remove(bundle.Name);
        foreach (var other in byPath.Values)
            if (other.Name.Equals(bundle.Name, StringComparison.OrdinalIgnoreCase)) byName[other.Name] = other;
    }

    /// <summary>Returns the entries that an asset refers to. A missing one is null, and logged as an error.</summary>
    internal static AssetEntry?[] Resolve(AssetEntry entry) => Array.ConvertAll(entry.Links, link =>
    {
        var bundle = link.Bundle.Length == 0 ? entry.Bundle : FindBundle(link.Bundle);
        var found = bundle?.Find(link);
        if (found is null)
            Log.Error($"{entry} refers to the {link.Kind} {link.Asset} of {(bundle is null ? $"{link.Bundle}, which is not open" : $"{bundle.Name}, which has none")}.");
        return found;
    });

    internal static bool IsAboutTheFile(Exception exception) =>
        exception is IOException or InvalidDataException or UnauthorizedAccessException;

    /// <summary>Logs that a bundle file can't be opened, adds it to <see cref="UnreadableFiles"/>, and returns the error message.</summary>
    internal static string ReportUnreadable(string path, Exception exception)
    {
        string error = exception is FileNotFoundException or DirectoryNotFoundException
            ? $"There is no bundle {path}."
            : $"The bundle {path} can't be read: {exception.Message}";
        Log.Error(error);
        UnreadableFiles.Enqueue(path);
        return error;
    }

    /// <summary>Loads the shader with a name from any open bundle, including the built-in one; null if there is none.</summary>
    internal static Shader? LoadShader(string name)
    {
        if (!byName.ContainsKey(BuiltInName) && File.Exists(BuiltInPath)) OpenBuiltIn();
        foreach (var bundle in byPath.Values)
            if (bundle.Load<Shader>(name) is { } shader) return shader;
        return null;
    }

    private static Bundle? OpenBuiltIn()
    {
        if (builtInIsMissing) return null;
        var bundle = OpenBundle(BuiltInPath);
        builtInIsMissing = bundle is null;
        return bundle;
    }
}
