using Engine.Gui;
using Engine.Input;

namespace KX.DevTools;

/// <summary>The log console: log entries with their stack traces, and an input line for Lua.</summary>
public sealed class DebugConsolePanel : DebugPanel
{
    private const string INPUT_NAME = "DebugConsolePanel.Input";
    private const float DetailHeight = 120;

    /// <summary>The text styles of log entries, indexed by <see cref="LogSeverity"/>.</summary>
    private static readonly GuiStyle[] lines = In(wraps: false);
    private static readonly GuiStyle[] details = In(wraps: true);

    private readonly LogHistory log = new() { Filter = new LogFilter(Collapses: true, Infos: false, Warnings: false, Errors: true, Fatals: true) };
    private Vector2 logScrollPosition;
    private Vector2 stackScrollPosition;
    private string input = "";
    private LogRecord? selectNode;

    public int warningCount => log.Count(LogSeverity.Warning);

    public int errorCount => log.Count(LogSeverity.Error) + log.Count(LogSeverity.Fatal);

    public override void OnEnable() => Log.WrittenByMainThread += log.Add;

    public override void OnDisable() => Log.WrittenByMainThread -= log.Add;

    public void Clear()
    {
        log.Clear();
        selectNode = null;
    }

    /// <summary>Writes the messages that pass the filter to a text file, and opens it in the system's default program.</summary>
    public void Save()
    {
        string file = $"{debugDir}Console_{DateTime.Now:yyyyMMdd_HHmmss}.txt";
        File.WriteAllText(file, log.ToText());
        Application.OpenAddress(file);
    }

    /// <summary>Runs the input as Lua and clears it. The results, or the error, are logged and selected. Blank input is ignored.</summary>
    public void Enter()
    {
        if (string.IsNullOrWhiteSpace(input)) return;
        int before = log.Total;
        if (DebugToolUtil.LuaDoString(input) is { Length: > 0 } results) Log.Info(string.Join(", ", results.Select(LuaText.Of)));
        input = "";
        if (log.Total == before) return;
        selectNode = log.Last;
        logScrollPosition.Y = float.MaxValue;
    }

    // ---- Drawing ---------------------------------------------------------------------------------------------

    public override void OnGUI()
    {
        DrawFilters();
        using (Immediate.Box(height: Immediate.Fill)) DrawList();
        using (Immediate.Box(height: DetailHeight)) DrawDetail();
        DrawInput();
    }

    private void DrawFilters()
    {
        using var row = Immediate.Row(height: DebugStyles.ButtonHeight);
        if (Immediate.Button("Clear All", BUTTON_WIDTH)) Clear();
        if (Immediate.Button("Save", BUTTON_WIDTH)) Save();
        var filter = log.Filter;
        filter = filter with { Collapses = Toggle(filter.Collapses, "Collapse") };
        filter = filter with { Infos = Toggle(filter.Infos, $"Info Filter({log.Count(LogSeverity.Info)})") };
        filter = filter with { Warnings = Toggle(filter.Warnings, $"Warning Filter({warningCount})") };
        bool showsErrors = Toggle(filter.Errors, $"Error Filter({errorCount})");
        log.Filter = filter with { Errors = showsErrors, Fatals = showsErrors };

        static bool Toggle(bool isOn, string text) => Immediate.Toggle(isOn, text, Immediate.Fill, style: GuiStyles.Button);
    }

    private void DrawList()
    {
        foreach (var (index, rect) in Immediate.Rows(ref logScrollPosition, log.Shown.Count))
        {
            var record = log.Shown[index];
            if (record == selectNode) Immediate.Label(rect, "", DebugStyles.Selected);
            if (Immediate.Button(rect, record.FirstLine, lines[(int)record.Severity])) selectNode = record;
            if (log.Filter.Collapses && record.Count > 1) DrawCount(rect, $"{record.Count}");
        }
    }

    private static void DrawCount(Rect line, string count)
    {
        float width = Immediate.Measure(count, GuiStyles.Box).X;
        Immediate.Label(line with { X = line.XMax - width, Width = width }, count, GuiStyles.Box);
    }

    private void DrawDetail()
    {
        using var scroll = Immediate.Scroll(ref stackScrollPosition);
        if (selectNode is not { } record) return;
        using (Immediate.Row())
        {
            // Directly in a row, the text wouldn't wrap, and the button would be as high as all of its lines.
            using (Immediate.Column()) Immediate.Label(record.message, style: details[(int)record.Severity]);
            using var column = Immediate.Column(60);
            if (Immediate.Button("COPY", height: DebugStyles.ButtonHeight)) Application.Clipboard = $"{record.message}\n\n{record.stackTrace}";
        }

        Immediate.Label(record.stackTrace);
    }

    /// <summary>Draws the input line. The Return key focuses it or, when it is focused already, runs it and removes the focus.</summary>
    private void DrawInput()
    {
        using (Immediate.Row())
        {
            Immediate.SetNextName(INPUT_NAME);
            input = Immediate.TextArea(input);
            if (Immediate.Button("Enter", BUTTON_WIDTH)) Enter();
        }

        if (!Immediate.WasReleased(Key.Return)) return;
        bool isWriting = Immediate.FocusedName == INPUT_NAME;
        if (isWriting) Enter();
        Immediate.Focus(isWriting ? "" : INPUT_NAME);
    }

    private static GuiStyle[] In(bool wraps) => [.. Enum.GetValues<LogSeverity>().Select(severity => new GuiStyle(GuiStyles.Label) { TextColor = DebugStyles.ColorOf(severity), Wrap = wraps })];
}
