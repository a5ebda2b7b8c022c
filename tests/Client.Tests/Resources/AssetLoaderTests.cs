/*
 * Checks a component that loads one asset at a time for a callback, the helpers that read text out
 * of a bundle, sprite serialization and the asset cache. Xunit creates the class anew for every
 * test case, so each one has its own BundledGame, and Dispose tears it down. Bundles have to be
 * added before Start, which writes their dependencies to the manifest and creates the managers.
 * The task table AssetMananger.taskes is static, so a test that leaves a load behind could disturb
 * the next one.
 */
using Engine.Assets;
using Engine.Tests.Assets;
using Framework;
using KX.Manager;

namespace Client.Tests.Resources;

public sealed class AssetLoaderTests : IDisposable
{
    private readonly BundledGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void An_asset_loader_passes_only_the_last_requested_asset_to_its_callback()
    {
        game.WithText("a").WithText("b").WithText("c").WithText("d").WithText("e").Start();
        var shown = new List<string?>();
        var loader = new GameObject("picture").AddComponent<AssetLoader>();
        // A failed load is recorded as null, so the list shows failures as well as the order of
        // the calls.
        loader.loadCallback = asset => shown.Add((asset as TextAsset).OrNull()?.Text);

        loader.LoadAsync("a", typeof(TextAsset), 0);
        loader.LoadAsync("b", typeof(TextAsset), 0);
        var last = loader.LoadAsync("c", typeof(TextAsset), 0);
        // Repeating the current request returns the same object, both while it is loading and
        // after it has finished.
        Assert.Same(last, loader.LoadAsync("c", typeof(TextAsset), 0));
        Assert.True(TemporaryGame.RunUntil(() => shown.Count > 0));
        Assert.Same(last, loader.LoadAsync("c", typeof(TextAsset), 0));
        loader.Load("a", typeof(TextAsset), 0);
        loader.Load("a", typeof(TextAsset), 0);
        loader.Load("gone", typeof(TextAsset), 0);
        // "c" and "a" appear once although they were requested repeatedly. The first "a" and "b"
        // were replaced before they could be shown, and "gone" has no bundle, so it gives null.
        Assert.Equal(["c", "a", null], shown);

        // Requesting the current asset again keeps it, and cancels the load of another one.
        loader.Load("a", typeof(TextAsset), 0);
        loader.LoadAsync("e", typeof(TextAsset), 0);
        loader.LoadAsync("a", typeof(TextAsset), 0);
        BundledGame.Sweep();
        Assert.Equal("a", shown[^1]);

        loader.LoadAsync("d", typeof(TextAsset), 0);
        // Destroying the component while "d" is loading has to cancel that request too.
        EngineObject.DestroyNow(loader);
        BundledGame.Run(3);
        BundledGame.Sweep();
        // The four calls are "c", "a", null and "a" again, so neither "e" nor "d" reached the
        // callback.
        Assert.Equal((4, 0), (shown.Count, AssetMananger.taskes.Count));
    }

    [Fact]
    public void An_asset_loader_without_a_callback_keeps_its_asset_if_the_next_load_fails()
    {
        game.WithText("b").Start();
        var loader = new GameObject("figure").AddComponent<AssetLoader>();
        var kept = loader.LoadAsync("b", typeof(TextAsset), 0);
        TemporaryGame.RunUntil(() => kept.isDone);
        BundledGame.Run();
        loader.LoadAsync("gone", typeof(TextAsset), 0);
        TemporaryGame.RunUntil(() => !ResourceManager.isAssetLoading);
        BundledGame.Run();
        Assert.Equal("b", (kept.asset as TextAsset)?.Text);
    }

    [Fact]
    public void Reading_the_text_of_a_bundle_closes_the_bundle()
    {
        game.WithText("a").Start();
        // The bundle is opened anew for each call, because reading the text closes it.
        Assert.True(AssetUtility.LoadText(out string? text, AssetStore.OpenBundle(game.PathOf("a.bundle"))));
        Assert.True(AssetUtility.LoadBinText(out byte[]? bytes, AssetStore.OpenBundle(game.PathOf("a.bundle"))));
        Assert.Equal(("a", 1), (text, bytes.Length));
        Assert.Empty(game.OpenBundles);
        Assert.False(AssetUtility.LoadText(out _, null));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Sprite_data_is_read_from_every_version_of_the_serialization_format(int version)
    {
        var written = new UISpriteInfo { name = "icon", outer = new Rect(1, 2, 3, 4), rotated = true, paddingTop = 5, m_nNameID = 6, m_szAtlasName = "common" };
        using var to = CSerialize.WriteStream();
        to.SetVersion(version);
        written.Serailize(to);
        using var from = CSerialize.ReadStream(to.GetBuffer(), to.GetBufferSize());
        // Both streams are told the version by hand, and before the data passes through them,
        // since it decides which fields are expected.
        from.SetVersion(version);
        var read = new UISpriteInfo();
        read.Serailize(from);
        // The name ID survives only in version 1: version * 6 gives 0 for version 0 and 6 for
        // version 1. The top padding of 5 is what makes hasPadding true.
        Assert.Equal((written.name, written.outer, true, 5f, true, version * 6, "common"),
            (read.name, read.outer, read.rotated, read.paddingTop, read.hasPadding, read.m_nNameID, read.m_szAtlasName));
    }

    [Fact]
    public void The_cache_finds_recently_used_assets_and_evicted_ones_that_are_still_referenced()
    {
        var cache = new ResourceCache(maxEntry: 10);
        var assets = Enumerable.Range(0, 11).Select(i => new TextAsset([]) { Name = $"{i}" }).ToArray();
        foreach (var asset in assets)
        {
            cache.Insert(asset.Name, asset);
            // The pause gives the entries different times of use, so that their age has a clear
            // order.
            Thread.Sleep(1);
        }

        game.Start();
        // Looking up the oldest entry makes it a recently used one before the cache of ten has to
        // shrink from eleven.
        cache.LookUp("0");
        cache.TryFree();
        cache.TryFree();
        Assert.Same(assets[0], cache.LookUp("0")!.data);
        Assert.Same(assets[3], cache.LookUp("3")!.data);
        EngineObject.DestroyNow(assets[4]);
        // An asset that was destroyed is not returned, even though the array still refers to it.
        Assert.Null(cache.LookUp("4"));
        // With an empty asset name, the key uses the file name without folder and extension.
        Assert.Equal("x@folder/x.bundle", ResourceCache.GetCacheKey("folder/x.bundle", ""));
    }
}
