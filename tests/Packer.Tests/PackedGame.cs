namespace Packer.Tests;

/// <summary>A small game in a temporary folder: source files, and the packed output.</summary>
internal sealed class PackedGame : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("game").FullName;

    public PackedGame(params ReadOnlySpan<(string Path, string Content)> files)
    {
        foreach (var (path, content) in files) Write(path, content);
    }

    public int Written { get; private set; }

    public string PathOf(string packed) => Path.Combine(folder, "packed", packed);

    public void Write(string path, string content) => Write(path, System.Text.Encoding.UTF8.GetBytes(content));

    public void Write(string path, byte[] content)
    {
        string file = Path.Combine(folder, "game", path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllBytes(file, content);
    }

    public void Delete(string path) => File.Delete(Path.Combine(folder, "game", path));

    /// <summary>The path of the assembly with the recipes; by default that of the sample game.</summary>
    public string Recipes { get; set; } = Path.Combine(AppContext.BaseDirectory, "Recipes.dll");

    /// <summary>Packs what has changed and returns the errors.</summary>
    public string[] Pack()
    {
        // The slash at the end is what shells add when they complete the name of a folder.
        using var packer = new ContentPacker(Path.Combine(folder, "game"), Path.Combine(folder, "packed/"), folder, Recipes);
        packer.Run();
        Written = packer.Written;
        return [.. packer.Errors.Sorted()];
    }

    /// <summary>Returns the content of all packed files in Base64, by their path in the output folder.</summary>
    public Dictionary<string, string> ReadPacked() => Directory.GetFiles(PathOf(""), "*", SearchOption.AllDirectories)
        .ToDictionary(file => Path.GetRelativePath(PathOf(""), file), static file => Convert.ToBase64String(File.ReadAllBytes(file)));

    /// <summary>Opens the bundles on which a packed bundle depends, then the bundle itself.</summary>
    public Bundle Open(string name)
    {
        var list = AssetStore.OpenBundle(PathOf("bundles/bundles"))!;
        foreach (string needed in list.Load<BundleManifest>("assetbundlemanifest")!.DependenciesOf(name)) Open(needed);
        return AssetStore.OpenBundle(PathOf($"bundles/{name}"))!;
    }

    public void Dispose()
    {
        foreach (var bundle in AssetStore.OpenBundles.ToArray())
            while (bundle) bundle.Unload(withAssets: true);
        Scenes.DestroyAll();
        TemporaryFolder.Delete(folder);
    }
}
