using BenchmarkDotNet.Attributes;
using Engine.Rendering;
using Engine.UI;
using Engine.UI.Fonts;

/// <summary>Opening a panel of 500 elements with an empty glyph cache.</summary>
public class PanelOpeningBenchmark
{
    private Window? window;

    [GlobalSetup]
    public void Start()
    {
        Environment.SetEnvironmentVariable("SDL_VIDEODRIVER", "offscreen");
        window = new Window("Bench", 1280, 720);
        RenderLoop.Start(window);
    }

    [GlobalCleanup]
    public void End() => window?.Dispose();

    /// <summary>Creates a panel with its objects, layout and meshes, and rasterizes each of its glyphs again.</summary>
    [Benchmark]
    public void OpenPanel()
    {
        GlyphAtlas.Shared.Clear();
        var (panel, _) = InterfaceBenchmarks.CreatePanel();
        CanvasRegistry.Update();
        CanvasRegistry.Refresh();
        EngineObject.DestroyNow(panel);
    }
}
