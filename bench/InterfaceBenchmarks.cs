/*
 * Measures what it costs to keep a large panel up to date, with no change and with one changed
 * label. Open builds the panel through CreatePanel and runs one Update and Refresh, so the first
 * layout and mesh build stays out of the figures. The benchmarks then repeat that pair of calls on
 * the same panel. PanelOpeningBenchmark builds its panel with CreatePanel too.
 */
using BenchmarkDotNet.Attributes;
using Engine.Graphics;
using Engine.Rendering;
using Engine.UI;
using Engine.UI.Theming;

/// <summary>What a visible panel of 500 elements costs in each frame, without drawing it.</summary>
[MemoryDiagnoser]
public class InterfaceBenchmarks
{
    private Window? window;
    private Canvas? canvas;
    private Label? clock;
    private int ticks;

    [GlobalSetup]
    public void Open()
    {
        Environment.SetEnvironmentVariable("SDL_VIDEODRIVER", "offscreen");
        window = new Window("Bench", 1280, 720);
        RenderLoop.Start(window);
        (var panel, clock) = CreatePanel();
        canvas = panel.GetComponent<Canvas>();
        CanvasRegistry.Update();
        CanvasRegistry.Refresh();
    }

    [GlobalCleanup]
    public void Close()
    {
        Scenes.DestroyAll();
        window?.Dispose();
    }

    [Benchmark]
    public void NothingChanges()
    {
        CanvasRegistry.Update();
        CanvasRegistry.Refresh();
    }

    /// <summary>Measures layout, text and mesh for a changed label, and the upload of the mesh to the GPU.</summary>
    [Benchmark]
    public void OneLabelChanges()
    {
        clock!.Text = texts[ticks++ % texts.Length];
        CanvasRegistry.Update();
        CanvasRegistry.Refresh();
        MeshBuffers.Of(canvas!.Content.Mesh.Mesh);
        // ticks has already been raised above, so a frame ends after calls 64, 128 and so on,
        // which spreads its cost over 64 calls.
        if (ticks % 64 == 0) Drawing.EndFrame();
    }

    /// <summary>
    /// Formatted in advance, so that making the strings does not count in the memory figures.
    /// </summary>
    private static readonly string[] texts = [.. Enumerable.Range(0, 1000).Select(static number => $"{number} ms")];

    internal static (GameObject Panel, Label Clock) CreatePanel()
    {
        var root = Widgets.Create("Canvas", null, typeof(Canvas), typeof(CanvasScaler));
        var grid = Widgets.Box("Panel", root, SkinRole.Panel);
        grid.Stretch(20, 20, 20, 20);
        Label? clock = null;
        for (int i = 0; i < 100; i++)
        {
            var card = Widgets.Box($"Card {i}", grid, SkinRole.Card);
            // Card 37 is in column 7 and row 3, so both anchors become (0.75, 0.35), the middle of
            // its cell in a 10 by 10 grid.
            card.AnchorMin = card.AnchorMax = new Vector2(((i % 10) + 0.5f) / 10, ((i / 10) + 0.5f) / 10);
            card.SizeDelta = new Vector2(118, 62);
            Place(Widgets.Text($"Ability {i}", card).RectTransform, 12);
            clock = Widgets.Text($"{i * 7} ms", card, TextRole.Caption);
            Place(clock.RectTransform, -6);
            var track = Widgets.Box("Track", card, SkinRole.Track);
            Place(track, -22);
            // Has to follow Place, which sets a height of 20.
            track.SizeDelta = new Vector2(-20, 4);
            Widgets.Box("Fill", track, SkinRole.TrackFill).Stretch(right: i);
        }

        return (root.GameObject, clock!);
    }

    private static void Place(RectTransform rect, float height)
    {
        rect.AnchorMin = new Vector2(0, 0.5f);
        rect.AnchorMax = new Vector2(1, 0.5f);
        rect.SizeDelta = new Vector2(-20, 20);
        rect.AnchoredPosition = new Vector2(0, height);
    }
}
