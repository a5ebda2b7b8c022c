using Engine.Graphics;

namespace Engine.Assets;

/// <summary>Preloads the meshes and textures that the last start of the game needed.</summary>
/// <remarks>A preloaded bundle is used when the game opens it. If its file has changed since, it is loaded anew.</remarks>
public static class AssetPreloader
{
    private static readonly Dictionary<string, Bundle> waiting = new(StringComparer.Ordinal);
    private static readonly List<AssetEntry> begun = [];
    private static string? list;

    /// <summary>Starts preloading in the background.</summary>
    /// <param name="path">The file with the list of assets, which <see cref="End"/> rewrites. It may be missing, damaged or outdated.</param>
    public static void Begin(string path)
    {
        list = path;
        try
        {
            Bundle? bundle = null;
            foreach (string line in File.ReadLines(path))
            {
                // The path of a bundle is followed by a line for each of its assets.
                string[] parts = line.Split('\t');
                if (parts.Length == 1) bundle = Open(line);
                else if (bundle?.Find(new AssetLink("", parts[1], parts[0])) is { } entry) Begin(entry);
            }
        }
        catch (Exception exception) when (AssetStore.IsAboutTheFile(exception))
        {
            // The list is missing at the first start, and always optional.
        }
    }

    /// <summary>Ends the start phase: frees preloaded assets that were not requested, and writes the list of assets to preload next time.</summary>
    public static void End()
    {
        if (list is null) return;
        foreach (var entry in begun) entry.EarlyLoad = null;
        foreach (var bundle in waiting.Values) bundle.Unload(withAssets: true);
        begun.Clear();
        waiting.Clear();
        try
        {
            File.WriteAllLines(list, AssetStore.OpenBundles.SelectMany(static bundle =>
                bundle.All().Where(static entry => entry.Asset is Mesh or Texture2D).Select(static entry => $"{entry.Kind.Name}\t{entry.Name}").Prepend(bundle.Path)));
        }
        catch (Exception exception) when (AssetStore.IsAboutTheFile(exception))
        {
            Log.Warning($"The preload list can't be written, so that the next start will be slower: {exception.Message}");
        }

        list = null;
    }

    /// <summary>Returns the preloaded bundle of a path; null if there is none, or if the file has changed since.</summary>
    /// <param name="file">The newly opened file. Closed if a preloaded bundle is returned, since that has its own.</param>
    internal static Bundle? Take(string path, BundleFile file)
    {
        if (!waiting.Remove(path, out var bundle)) return null;
        bool isSame = bundle.File.FileVersion == file.FileVersion;
        if (isSame) file.Dispose();
        else bundle.Unload(withAssets: true);
        return isSame ? bundle : null;
    }

    private static Bundle? Open(string path)
    {
        if (!File.Exists(path) || waiting.ContainsKey(path) || AssetStore.OpenBundles.Any(open => open.Path == path)) return null;
        try
        {
            return waiting[path] = new Bundle(path, BundleFile.Open(path));
        }
        catch (Exception exception) when (AssetStore.IsAboutTheFile(exception))
        {
            // The file is gone or damaged. The error is reported if it is really requested.
            return null;
        }
    }

    private static void Begin(AssetEntry entry)
    {
        entry.EarlyLoad = new AssetLoad(entry, []);
        entry.EarlyLoad.Start();
        begun.Add(entry);
    }
}
