/*
 * Serves as a realistic tool for the GUI tests, which click into it and read its state. OnGui
 * declares both windows on each call, and DrawControls and DrawLog fill them. The GUI keeps no
 * values for the tool: each control receives the current value and returns the new one, which is
 * stored in a field for the next call. ImmediateTests clicks at fixed positions, so changing the
 * window places, or the order or size of the controls above "Count", breaks those tests.
 */
using Engine.Gui;

namespace Engine.Tests.Gui;

/// <summary>Two windows of a developer tool: one with nearly every control, one with a log of ten thousand lines.</summary>
public sealed class EveryControl : Behaviour
{
    private static readonly string[] pages = ["Console", "Hierarchy", "Profiler"];
    private static readonly string[] choices = ["Low", "Medium", "High", "Ultra", "Custom"];

    private readonly List<string> lines = [];
    /// <summary>
    /// The controls end at x = 450 and the console begins at 470, so neither window covers the
    /// other at the start.
    /// </summary>
    private Rect controls = new(20, 20, 430, 520);
    private Rect console = new(470, 60, 780, 600);
    private Vector2 logPosition;
    private Vector2 listPosition;
    private string name = "Aldwin 林";
    private string chunk = "local hero = World.hero\nprint(hero.name)";
    private float speed = 0.4f;
    private bool isGodMode = true;
    private bool collapses;
    private int page;
    private int quality = 2;

    public int Clicks { get; private set; }

    public string HeroName => name;

    /// <summary>The indices of the lines that the console has drawn in this frame.</summary>
    public List<int> LinesShown { get; } = [];

    public Rect ControlsPlace => controls;

    public bool Fails { get; set; }

    public EveryControl()
    {
        for (int i = 0; i < 10_000; i++)
        {
            string color = i % 17 == 0 ? "#FF6B5E" : i % 5 == 0 ? "#F2C14E" : "#D8DEE6";
            lines.Add($"<color={color}>[{i:00000}] {(i % 17 == 0 ? "Missing texture Stone/cliff_03 in bundle 山脉" : "Loaded block " + (i % 31) + " in 2.4 ms")}</color>");
        }
    }

    protected internal override void OnGui()
    {
        // The returned place must be stored, or a dragged window would jump back on the next call.
        controls = Immediate.Window(0, controls, DrawControls, "<b>DEBUG TOOL</b>");
        console = Immediate.Window(1, console, DrawLog, "<b>Console</b>");
    }

    private void DrawControls(int id)
    {
        // The handle is 26 high and wider than the window, so the whole title strip can be
        // dragged.
        Immediate.DragWindow(new Rect(0, 0, 10_000, 26));
        // Fails in the middle of the window, after the first control call, so that the GUI has to
        // clean up a half-built layout before the console is drawn.
        if (Fails) throw new InvalidOperationException("This window fails.");
        page = Immediate.Toolbar(page, pages);
        using (Immediate.Row())
        {
            Immediate.Label("Name", width: 90);
            name = Immediate.TextField(name);
        }

        using (Immediate.Row())
        {
            Immediate.Label("Speed", width: 90);
            speed = Immediate.Slider(speed, 0, 1);
            Immediate.Label(speed.ToString("0.00", System.Globalization.CultureInfo.InvariantCulture), width: 40);
        }

        using (Immediate.Box())
        {
            isGodMode = Immediate.Toggle(isGodMode, "Can't be hurt");
            using (Immediate.Row())
            {
                collapses = Immediate.Toggle(collapses, "Collapse", style: GuiStyles.Button);
                Immediate.FlexibleSpace();
                if (Immediate.Button("Count", width: 80)) Clicks++;
                Immediate.Label($"{Clicks}");
            }
        }

        quality = Immediate.SelectionGrid(quality, choices, 3);
        Immediate.Label("Rich text: <b>bold</b>, <i>slanted</i>, <color=#5AD1A0>green</color> and <size=18>large</size>; long texts go on in the next line.");
        // Has to stay directly before the text area, the control that gets this name.
        Immediate.SetNextName("chunk");
        chunk = Immediate.TextArea(chunk);
        using (Immediate.Scroll(ref listPosition))
            for (int i = 0; i < 30; i++) Immediate.Button($"Object {i}", style: GuiStyles.Label);
    }

    private void DrawLog(int id)
    {
        Immediate.DragWindow(new Rect(0, 0, 10_000, 26));
        // Without this, the list would grow with each call and no longer tell which lines are
        // visible now.
        LinesShown.Clear();
        using (Immediate.Row(height: Immediate.Fill))
        {
            using (Immediate.Column(width: 120)) Immediate.Button("Clear");
            using (Immediate.Box())
            {
                // Rows gives only the visible lines with their places, so a call draws a few dozen
                // labels instead of ten thousand.
                foreach (var (line, place) in Immediate.Rows(ref logPosition, lines.Count))
                {
                    Immediate.Label(place, lines[line]);
                    LinesShown.Add(line);
                }
            }
        }

        Immediate.Label($"{lines.Count} lines");
    }
}
