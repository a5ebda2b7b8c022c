/*
 * Measures a long jump in a list that reuses 12 rows for 100,000 entries. Open creates the rows
 * and their labels, then hands them to GridAndLoop, whose callback writes the texts of an entry
 * into a row. Leap moves the content, reports the move to the scroll view and updates the
 * canvases. The dictionary of labels links the two, as the callback finds a row's labels by its
 * GameObject.
 */
using BenchmarkDotNet.Attributes;
using Engine.Rendering;
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Theming;
using KX.Utility;

/// <summary>A virtual list of 100,000 entries scrolls so far that all 12 rows, with four labels each, show other entries.</summary>
[MemoryDiagnoser]
public class ListBenchmark
{
    private const int Rows = 12, Texts = 4, Height = 40, Entries = 100_000;

    private static readonly string[] texts = [.. Enumerable.Range(0, 1000).Select(static number => $"Entry {number}")];

    private readonly Dictionary<GameObject, Label[]> labels = [];
    private Window? window;
    private ScrollView? scroll;
    private int first;

    [GlobalSetup]
    public void Open()
    {
        Environment.SetEnvironmentVariable("SDL_VIDEODRIVER", "offscreen");
        window = new Window("Bench", 1280, 720);
        RenderLoop.Start(window);
        var root = Widgets.Create("Canvas", null, typeof(Canvas));
        var view = Widgets.Box("List", root, SkinRole.Panel);
        // One row less than exists, so the view is 440 high and the 12 rows fill 480.
        view.SetSize(new Vector2(600, (Rows - 1) * Height));
        scroll = view.GameObject.AddComponent<ScrollView>();
        scroll.Content = Widgets.Create("Content", view);
        for (int row = 0; row < Rows; row++)
        {
            var cells = Widgets.Box("Row", scroll.Content, SkinRole.Row);
            cells.SetSize(new Vector2(600, Height));
            labels[cells.GameObject] = [.. Enumerable.Range(0, Texts).Select(_ => Widgets.Text("", cells))];
            for (int i = 0; i < Texts; i++) labels[cells.GameObject][i].RectTransform.AnchoredPosition = new Vector2((i * 150) - 225, 0);
        }

        var grid = scroll.Content.GameObject.AddComponent<GridAndLoop>();
        (grid.cell_x, grid.cell_y) = (600, Height);
        grid.onInitializeItem = (row, _, entry) =>
        {
            // Entry 7919 gives its four labels the texts 919 to 922. The strings exist already, so
            // the callback formats nothing.
            foreach (var label in labels[row]) label.Text = texts[entry++ % texts.Length];
        };
        grid.SetMinMaxIndex(0, Entries);
        grid.RefreshChildData();
    }

    [GlobalCleanup]
    public void Close()
    {
        Scenes.DestroyAll();
        window?.Dispose();
    }

    [Benchmark]
    public void Leap()
    {
        // The step is far longer than 12 rows, so no entry stays in view, even at the wrap: 95,028
        // is followed by 2,959. The modulus keeps the last row within the entries.
        first = (first + 7919) % (Entries - Rows);
        scroll!.Content!.AnchoredPosition = scroll.Content.AnchoredPosition with { Y = first * Height };
        scroll.TellMoved();
        CanvasRegistry.Update();
        CanvasRegistry.Refresh();
    }
}
