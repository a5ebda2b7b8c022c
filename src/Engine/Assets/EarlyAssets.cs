using Engine.Graphics;

namespace Engine.Assets;

/// <summary>Loads the meshes and textures that the last start needed, before anybody asks for them.</summary>
/// <remarks>
/// They wait in bundles that are not open yet. Whoever opens one of these gets it with all that, unless the file has changed:
/// then the newer one counts. So the list may be old, broken or missing.
/// </remarks>
public static class EarlyAssets
{
    private static readonly Dictionary<string, Bundle> waiting = new(StringComparer.Ordinal);
    private static readonly List<AssetEntry> begun = [];
    private static string? list;

    /// <summary>Begins beside whatever the program does now.</summary>
    /// <param name="path">The file with the list. It is written anew at the end of each start.</param>
    public static void Begin(string path)
    {
        list = path;
        try
        {
            Bundle? bundle = null;
            foreach (string line in File.ReadLines(path))
            {
                // A bundle's path, and behind it a line for each of its assets.
                string[] parts = line.Split('\t');
                if (parts.Length == 1) bundle = Open(line);
                else if (bundle?.Find(new AssetLink("", parts[1], parts[0])) is { } entry) Begin(entry);
            }
        }
        catch (Exception exception) when (AssetStore.IsAboutTheFile(exception))
        {
            // The first start has no list, and no other needs one.
        }
    }

    /// <summary>The start is over: lets go of what nobody has asked for, and lists for the next one what it has needed.</summary>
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
            Log.Warning($"The next start will be slower: {exception.Message}");
        }

        list = null;
    }

    /// <summary>The bundle of a file that is being opened, if it waits here and is still the same.</summary>
    internal static Bundle? Take(string path, BundleFile file)
    {
        if (!waiting.Remove(path, out var bundle)) return null;
        bool isSame = bundle.File.Edition == file.Edition;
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
            // It has gone, or whoever really needs it will tell what is wrong with it.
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
