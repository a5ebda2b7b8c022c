/*
 * Packs a generated scene and a small text into a temporary bundle, which stays open while the
 * benchmarks run. Loading the scene and looking up the text depend on that open bundle, while the
 * third benchmark works on a copy of the file.
 */
using BenchmarkDotNet.Attributes;
using Engine.Assets;

/// <summary>Asset bundles: loads a scene of 2,000 objects in place of the last one, looks up a loaded asset, opens and closes a bundle.</summary>
[MemoryDiagnoser]
public class BundleBenchmarks
{
    private readonly string path = Path.GetTempFileName();
    private Bundle bundle = null!;

    [GlobalSetup]
    public void WriteBundle()
    {
        // The query is lazy: the templates are created only when TreeWriter goes through the
        // roots.
        var roots = Enumerable.Range(0, 100).Select(_ => StoredObject.Of(TemplateBenchmarks.CreateTemplate(20)));
        var scene = new AssetWriter();
        TreeWriter.Write(roots, scene);
        var text = new DataWriter();
        text.WriteText("hello");
        // The block closes the file before OpenBundle reads it.
        using (var file = File.Create(path))
            BundleWriter.Write(file, "level/bench/bench.scene.bundle",
            [
                PackedAsset.Create("bench", "scene", scene.Data.Written),
                PackedAsset.Create("gui/texts/hello", "text", text.Written),
            ]);
        bundle = AssetStore.OpenBundle(path)!;
    }

    [GlobalCleanup]
    public void DeleteBundle() => File.Delete(path);

    [Benchmark]
    public Scene LoadSceneOfTwoThousandObjects()
    {
        var scene = SceneLoader.Load("bench")!;
        FrameHooks.RunFirstFrames();
        return scene;
    }

    [Benchmark]
    public TextAsset LookUpLoadedAsset() => bundle.Load<TextAsset>("gui/texts/hello")!;

    [Benchmark]
    public void OpenAndCloseBundle()
    {
        string copy = path + ".copy";
        // Only the first call pays for the copy. A path of its own keeps this bundle apart from
        // the one already open.
        if (!File.Exists(copy)) File.Copy(path, copy);
        AssetStore.OpenBundle(copy)!.Unload(withAssets: true);
    }
}
