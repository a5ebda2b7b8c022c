using Engine.Gui;

namespace KX.DevTools;

/// <summary>A panel with groups of diagnostic values, each in a box of its own.</summary>
public class DebugInfomationPanel(params string[] groups) : DebugScrollPanel
{
    private readonly (string Heading, DiagnosticValue[] Facts)[] shown =
        [.. groups.Select(static group => ($"<b>{group} Information</b>", DiagnosticValues.All.Where(fact => fact.Group == group).ToArray()))];

    protected override void DrawContent()
    {
        foreach (var (heading, facts) in shown)
        {
            Immediate.Label(heading);
            using var box = Immediate.Box();
            DrawControls();
            foreach (var fact in facts) DrawItem(fact.Label, fact.Text());
        }
    }

    /// <summary>Draws controls above the values of a group; none by default. Called for each group.</summary>
    protected virtual void DrawControls()
    {
    }
}

/// <summary>The diagnostic values of the graphics quality, with a control for the quality level.</summary>
public sealed class DebugQualityInfomationPanel() : DebugInfomationPanel("Rendering", "Shadows", "Other")
{
    private readonly string[] levels = [.. Quality.Levels.Select(static level => level.Name)];
    private bool applyExpensiveChanges;

    protected override void DrawContent()
    {
        Immediate.Label("<b>Quality Level</b>");
        using (Immediate.Box())
        {
            DrawItem("Current Quality Level:", Quality.Current.Name);
            applyExpensiveChanges = Immediate.Toggle(applyExpensiveChanges, "Apply expensive changes on quality level change.");
            int level = Immediate.SelectionGrid(Quality.Level, levels, columns: 3);
            if (level != Quality.Level) Quality.SetLevel(level, applyExpensiveChanges);
        }

        base.DrawContent();
    }
}

/// <summary>The diagnostic values of time, with a control to slow down or pause the game.</summary>
public sealed class DebugTimeInfomationPanel() : DebugInfomationPanel("Time")
{
    protected override void DrawControls()
    {
        using var row = Immediate.Row();
        Immediate.Label("Time Scale", TITLE_WIDTH);
        float scale = Immediate.Slider(Time.TimeScale, 0, 1);
        if (scale != Time.TimeScale) Time.TimeScale = scale;
        Immediate.Label($"{scale:0.00}", BUTTON_WIDTH);
    }
}

/// <summary>The diagnostic values of a sensor, with buttons to switch it on and off.</summary>
internal sealed class DebugSensorInfomationPanel(string group, Action<bool> turn) : DebugInfomationPanel(group)
{
    protected override void DrawControls()
    {
        using var row = Immediate.Row(height: DebugStyles.ButtonHeight);
        if (Immediate.Button("Enable")) turn(true);
        if (Immediate.Button("Disable")) turn(false);
    }
}
