using BenchmarkDotNet.Attributes;
using Engine.Assets;
using KX.DevTools;

namespace Bench;

/// <summary>The cost of the developer tools in a frame: hidden, minimized, and open with a log of 100,000 entries.</summary>
[MemoryDiagnoser]
[ShortRunJob]
public class DeveloperToolsBenchmark
{
    [Params("hidden", "small", "open")]
    public string Shown { get; set; } = "";

    [GlobalSetup]
    public void Open()
    {
        Environment.SetEnvironmentVariable("SDL_VIDEODRIVER", "offscreen");
        SilentDriver.Start(new Window("Bench", 1334, 750) { VerticalSync = false });
        if (Shown == "hidden") return;
        DebugTool.visible = true;
        if (Shown == "small") return;
        Log.ToConsole = false;
        for (int i = 0; i < 100_000; i++) Log.Error($"The mill has stopped for the {i}th time.");
        Log.ToConsole = true;
        DebugTool.instance.minimize = false;
    }

    [Benchmark]
    public void Frame() => GameLoop.RunFrame(1 / 60.0);
}

/// <summary>
/// How long the developer tools block the game while they count the objects of the valley, or search for lists and other collections. Run
/// `./play` before, which packs the valley.
/// </summary>
[ShortRunJob]
public class CensusBenchmark
{
    private readonly DebugObjectProfilerPanel objects = new();
    private readonly DebugCollectionPanel collections = new();

    [GlobalSetup]
    public void Open()
    {
        Environment.SetEnvironmentVariable("SDL_VIDEODRIVER", "offscreen");
        SilentDriver.Start(new Window("Bench", 1334, 750) { VerticalSync = false });
        foreach (string file in Directory.GetFiles(PackedGame.FindBundles(), "*.bundle", SearchOption.AllDirectories)) AssetStore.OpenBundle(file);
        foreach (string name in (ReadOnlySpan<string>)["valley", "valley_hamlet", "valley_woods", "valley_shore", "valley_ruin", "valley_folk"]) SceneLoader.Load(name, added: name != "valley");
    }

    [Benchmark]
    public void CountObjects() => objects.TakeSample();

    [Benchmark]
    public void FindCollections() => collections.RefreshCollections();
}
