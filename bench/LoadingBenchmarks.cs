/*
 * Measures two frequent paths through ResourceManager on a bundle that Load writes to a temporary
 * folder. Load points the manager at that file, requests the asset once and fills the array of
 * pooled objects. For TakePooledObject, GiveBack returns those objects before each iteration, so
 * that the benchmark can rent them again.
 */
using BenchmarkDotNet.Attributes;
using Engine.Assets;
using Framework;

/// <summary>The most frequent calls of the resource manager: requests for loaded assets, and pooled objects.</summary>
[MemoryDiagnoser]
public class LoadingBenchmarks
{
    private const string Lamp = "props/lamp.prefab";
    private const int Objects = 1000;

    private readonly string folder = Directory.CreateTempSubdirectory("bench").FullName;
    /// <summary>
    /// Holds the first request open without disposing it, so that RequestLoadedAsset asks for an
    /// asset that is in use already.
    /// </summary>
    private BaseRequest loaded = null!;
    private readonly GameObject[] pooled = new GameObject[Objects];

    [GlobalSetup]
    public void Load()
    {
        var template = new AssetWriter();
        AssetKinds.Find("template")!.EncodeAny(TemplateBenchmarks.CreateTemplate(5), template);
        using (var file = File.Create(Path.Combine(folder, "lamp")))
            BundleWriter.Write(file, $"{Lamp}.bundle", [PackedAsset.Create("lamp", "template", template.Data.Written)]);

        Scenes.Create("Bench");
        ResourceManager.bundleExt = ".bundle";
        // Ignores the requested name, since the folder has just one bundle.
        ResourceManager.getBundlePathFunc = _ => Path.Combine(folder, "lamp");
        loaded = ResourceManager.LoadAsset(Lamp, typeof(GameObject));
        // Fills pooled, whose elements are null until then, so that the first GiveBack has objects
        // to return.
        TakePooledObject();
    }

    [GlobalCleanup]
    public void Clear() => Directory.Delete(folder, recursive: true);

    [Benchmark]
    public EngineObject? RequestLoadedAsset()
    {
        using var request = ResourceManager.LoadAsset(Lamp, typeof(GameObject));
        return request.asset;
    }

    [IterationSetup(Target = nameof(TakePooledObject))]
    public void GiveBack()
    {
        foreach (var lamp in pooled) ResourceManager.Recycle(lamp);
    }

    /// <summary>Rents an object with four children, each with a component. The return is not measured.</summary>
    [Benchmark(OperationsPerInvoke = Objects)]
    public void TakePooledObject()
    {
        for (int i = 0; i < Objects; i++) pooled[i] = ResourceManager.Instantiate(Lamp, new Vector3(i, 2, 3), Quaternion.Identity)!;
        FrameHooks.RunFirstFrames();
    }
}
