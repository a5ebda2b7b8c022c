using Addons.Pooling;
using Engine.Assets;
using Engine.UI;
using Framework;
using KX;
using KX.Manager;

namespace Client.Tests.Resources;

/// <summary>A game that loads from small bundles created by the test.</summary>
internal sealed class BundledGame : IDisposable
{
    private readonly TemporaryGame game = new();
    private readonly string packagedBefore = Folders.Packaged;
    private readonly string folder = Directory.CreateTempSubdirectory("velmora-bundles-").FullName;
    private readonly Dictionary<string, string[]> needs = [];

    public List<string> Errors { get; } = [];

    public BundledGame()
    {
        Log.Written += Remember;
    }

    /// <summary>The open bundles of this game. Other tests may have left further ones open.</summary>
    public IReadOnlyList<Bundle> OpenBundles => [.. AssetStore.OpenBundles.Where(bundle => bundle.Path.StartsWith(folder, StringComparison.Ordinal))];

    public string PathOf(string bundle) => Path.Combine(folder, "bundles", bundle);

    /// <summary>Writes the bundle of a path: "props/lamp.prefab" becomes "props/lamp.prefab.bundle".</summary>
    /// <param name="needs">The paths of the bundles that this one depends on.</param>
    public BundledGame With(string path, string[]? needs = null, params PackedAsset[] assets)
    {
        string name = $"{path}.bundle".ToLowerInvariant();
        this.needs[name] = [.. (needs ?? []).Select(static other => $"{other}.bundle")];
        Write(name, assets);
        return this;
    }

    public BundledGame WithText(string path, params string[] needs) =>
        With(path, needs, Engine.Tests.Assets.TestBundles.Text(Path.GetFileNameWithoutExtension(path), path));

    /// <summary>Writes the built-in assets, which are available before any bundle is loaded.</summary>
    public BundledGame WithBuiltIn(params PackedAsset[] assets)
    {
        Write(Path.Combine(folder, AssetStore.BuiltInName), AssetStore.BuiltInName, assets);
        return this;
    }

    /// <summary>Writes the dependencies of the bundles added so far to the manifest, and creates the managers for loading.</summary>
    public BundledGame Start()
    {
        var list = new AssetWriter();
        AssetKinds.Find("manifest")!.EncodeAny(new BundleManifest(needs), list);
        Write("bundles", PackedAsset.Create("assetbundlemanifest", "manifest", list.Data.Written));
        Folders.Packaged = folder;
        game.Add<AsyncRequestManager>();
        game.Add<ResourcesManager>();
        game.Add<SpawnPool>();
        AppFacade.resManager.handler = new ResourcesManagerHandler();
        AppFacade.resManager.streamedLevel = StreamLevelTask.Create;
        AppFacade.resManager.InitResourcesManager();
        return this;
    }

    /// <summary>Creates the managers for loading and for panels, and runs the given scripts in place of the game's.</summary>
    public void StartPanels(string scripts)
    {
        Start();
        Add<LuaManager>();
        Add<GameManager>();
        new GameObject("UICanvas", typeof(RectTransform), typeof(Canvas));
        Add<UIManager>();
        LuaResManager.SignLuaScriptAsInited();
        AppFacade.luaManager.DoString(scripts);
    }

    public void Add<T>() where T : Component => game.Add<T>();

    public static void Run(int frames = 1, double seconds = 0.02)
    {
        for (int i = 0; i < frames; i++)
        {
            GameLoop.RunFrame(seconds);
            Thread.Sleep(1);
        }
    }

    /// <summary>Runs ten frames, and more until a function returns the expected names. Fails if it never does.</summary>
    public static void AssertLoaded(string[] expected, Func<string[]> find)
    {
        Run(10);
        TemporaryGame.RunUntil(() => find().SequenceEqual(expected));
        Assert.Equal(expected, find());
    }

    /// <summary>Waits for running loads, then unloads everything that is unused, in several rounds, since unused assets may hold others.</summary>
    public static void Sweep()
    {
        while (ResourceManager.isAssetLoading) Run();
        for (int i = 0; i < 10; i++)
        {
            ResourceManager.ClearMemory();
            Run();
        }
    }

    public void Dispose()
    {
        game.Dispose();

        // Opening a file can't be cancelled, and must not continue in the next test.
        TemporaryGame.RunUntil(() => LoadQueue.IsEmpty);
        AssetMananger.ClearMemory();
        for (int i = 0; i < 5; i++) BundleManager.ClearMemory();
        BundleManager.UnloadManifests();
        foreach (var bundle in OpenBundles)
            while (bundle) bundle.Unload(withAssets: true);
        Log.Written -= Remember;
        Folders.Packaged = packagedBefore;
        TemporaryFolder.Delete(folder);
    }

    private void Write(string name, params PackedAsset[] assets) => Write(PathOf(name), name, assets);

    private static void Write(string path, string name, PackedAsset[] assets)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        using var file = File.Create(path);
        BundleWriter.Write(file, name, assets);
    }

    private void Remember(LogEntry entry)
    {
        if (entry.Level is LogLevel.Error or LogLevel.Exception) Errors.Add(entry.Message);
    }
}
