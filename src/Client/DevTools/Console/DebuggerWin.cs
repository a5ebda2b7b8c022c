/*
 * Draws a debug window over the running scene, either as three small buttons or as a full-screen
 * view with pages. While it records, log entries arrive through an event and are kept in a
 * LogHistory, which both views read. Each frame updates the FPS counter, and each GUI pass draws
 * the view that the expansion flag selects. Pressing the FPS button in either view calls Resize,
 * which switches the flag and the window's rectangle together. The page names tie the toolbar to
 * the groups of DiagnosticValues.
 */
using Engine.Assets;
using Engine.Gui;
using KX.Core;
using KX.Manager;

namespace KX.DevTools;

/// <summary>The pages of <see cref="DebuggerWin"/>.</summary>
public enum DebugType
{
    /// <summary>
    /// The values must run from 0 without gaps, since they serve as toolbar indexes. The names are
    /// the toolbar's labels and, except for Console, also the groups looked up in DiagnosticValues:
    /// a page renamed only here would list no facts.
    /// </summary>
    Console,
    Memory,
    System,
    Screen,
    Quality,
    Environment,
}

/// <summary>
/// A small debug window with the log and system information, for scenes that contain it. Independent of the developers' window,
/// <see cref="DebugTool"/>.
/// </summary>
public sealed class DebuggerWin : Behaviour
{
    /// <summary>
    /// Matched anywhere in a message, in upper or lower case. Matching entries are dropped before
    /// they reach the history, so they don't affect the counts or LogColor either.
    /// </summary>
    private const string IgnoredMessage = "sending message header failed";
    /// <summary>
    /// Below 18 is shown as failed, from 18 to below 24 as doubtful, and from 24 on in white.
    /// </summary>
    private const int LowFps = 18, MidFps = 24;

    private static readonly Rect small = new(20, 20, 320, 250);
    /// <summary>
    /// Far wider than the window, so that the top strip, 20 high, can be dragged along its whole
    /// width in both sizes.
    /// </summary>
    private static readonly Rect dragArea = new(0, 0, 10000, 20);
    private static readonly string[] pages = Enum.GetNames<DebugType>();
    private static readonly GuiStyle large = new(GuiStyles.Button) { FontSize = 35 };

    /// <summary>
    /// The four severity switches keep their state in this filter. Its Collapses value only lasts
    /// until the console is first drawn, which replaces it with the Collapse property.
    /// </summary>
    private readonly LogHistory log = new() { Filter = new LogFilter(Collapses: false, Infos: true, Warnings: true, Errors: true, Fatals: true) };
    private readonly FPSCounter fps = new();
    private Rect windowRect = small;
    private bool expansion;
    private DebugType debugType;
    private LogRecord? selected;
    private Vector2 scrollLogView;
    private Vector2 scrollCurrentLogView;
    private Vector2 scrollSystemView;

    /// <summary>Whether the window is visible. The log is only recorded if this is set before the first frame.</summary>
    [Stored] public bool AllowDebugging { get; set; }

    /// <summary>The maximum number of entries in the log list. Older ones are not shown.</summary>
    [Stored] public int MaxShowCount { get; set; } = 20;

    /// <summary>Whether repeated log entries are listed only once.</summary>
    [Stored] public bool Collapse { get; set; }

    private Color FpsColor => fps.FPS < LowFps ? DebugStyles.Failed : fps.FPS < MidFps ? DebugStyles.Doubtful : Color.White;

    /// <summary>
    /// Errors and fatal entries are tested first, so a single error outweighs any number of
    /// warnings.
    /// </summary>
    private Color LogColor => log.Count(LogSeverity.Error) + log.Count(LogSeverity.Fatal) > 0 ? DebugStyles.Failed : log.Count(LogSeverity.Warning) > 0 ? DebugStyles.Doubtful : Color.White;

    protected override void OnFirstFrame()
    {
        // Subscribes once. Setting AllowDebugging later shows the window with an empty log;
        // clearing it later hides the window, but recording goes on until OnDestroy.
        if (AllowDebugging) Log.WrittenByMainThread += Add;
    }

    /// <summary>
    /// Needs no check of AllowDebugging, because removing a handler that was never added does
    /// nothing. Without the removal, the event would keep this object alive and go on calling it.
    /// </summary>
    protected override void OnDestroy() => Log.WrittenByMainThread -= Add;

    protected override void OnFrame() => fps.Update();

    protected override void OnGui()
    {
        if (!AllowDebugging) return;
        // Resize runs inside the Window call and sets windowRect itself. Storing the returned
        // rectangle after that would undo the new size, so it is only taken over, to follow
        // dragging, when the size is unchanged.
        bool wasLarge = expansion;
        var rect = Immediate.Window(0, windowRect, expansion ? DrawExpanded : DrawSmall, "DEBUGGER");
        // A click in the window may have changed its size.
        if (expansion == wasLarge) windowRect = rect;
    }

    private void Add(LogEntry entry)
    {
        if (!entry.Message.Contains(IgnoredMessage, StringComparison.OrdinalIgnoreCase)) log.Add(entry);
    }

    // ---- The window ------------------------------------------------------------------------------------------

    private void DrawSmall(int id)
    {
        Immediate.DragWindow(dragArea);
        if (Button($"FPS:{fps.FPS:0}", FpsColor, 160)) Resize(isLarge: true);
        // The results of this button and the next are ignored: they only display values. Their
        // tint reflects the log, not the memory use.
        Button($"LuaMem:{DebugToolUtil.GetLuaMemoryMB():0.00}", LogColor, 300);
        Button($"CMem:{DebugToolUtil.ToMB(MemoryUse.Managed):0.00}", LogColor, 300);

        static bool Button(string text, Color tint, float width)
        {
            Immediate.Tint = tint;
            bool isPressed = Immediate.Button(text, width, 60, large);
            // The tint is shared drawing state, so it is reset here, or it would colour whatever
            // is drawn next.
            Immediate.Tint = Color.White;
            return isPressed;
        }
    }

    private void DrawExpanded(int id)
    {
        Immediate.DragWindow(dragArea);
        using (Immediate.Row(height: 40))
        {
            Immediate.Tint = FpsColor;
            if (Immediate.Button($"FPS:{fps.FPS:0}", 120)) Resize(isLarge: false);
            Immediate.Tint = Color.White;
            // The cast works both ways because the labels in pages are in the order of the enum's
            // values.
            debugType = (DebugType)Immediate.Toolbar((int)debugType, pages, height: 40);
        }

        if (debugType == DebugType.Console) DrawConsole();
        else DrawPage($"{debugType}");
    }

    private void Resize(bool isLarge)
    {
        expansion = isLarge;
        // Shrinking returns to the fixed starting rectangle, so a position the window was dragged
        // to is lost.
        windowRect = isLarge ? new Rect(0, 0, Screen.Width, Screen.Height) : small;
    }

    // ---- The log ---------------------------------------------------------------------------------------------

    private void DrawConsole()
    {
        using (Immediate.Row(height: DebugStyles.ButtonHeight))
        {
            if (Immediate.Button("Clear", 100))
            {
                log.Clear();
                // Otherwise the detail box below would go on showing an entry that is no longer in
                // the log.
                selected = null;
            }

            var filter = log.Filter;
            // The arguments are all booleans, so swapped ones would still compile. They are
            // evaluated from left to right, which also makes their order the order of the toggles
            // on screen. Collapse has no toggle here.
            log.Filter = new LogFilter(
                Collapse,
                Immediate.Toggle(filter.Infos, $"Info [{log.Count(LogSeverity.Info)}]"),
                Immediate.Toggle(filter.Warnings, $"Warning [{log.Count(LogSeverity.Warning)}]"),
                Immediate.Toggle(filter.Errors, $"Error [{log.Count(LogSeverity.Error)}]"),
                Immediate.Toggle(filter.Fatals, $"Fatal [{log.Count(LogSeverity.Fatal)}]"));
        }

        using (Immediate.Box(height: Immediate.Fill))
        {
            // Skips the oldest entries. With 50 shown and a maximum of 20, first is 30 and rows 0
            // to 19 show records 30 to 49; with 5 shown, Math.Max turns -15 into 0 and all 5
            // appear.
            int first = Math.Max(0, log.Shown.Count - MaxShowCount);
            foreach (var (index, rect) in Immediate.Rows(ref scrollLogView, log.Shown.Count - first))
            {
                var record = log.Shown[first + index];
                if (record == selected) Immediate.Label(rect, "", DebugStyles.Selected);
                Immediate.Tint = DebugStyles.ColorOf(record.Severity);
                if (Immediate.Button(rect, $"[{record.Severity}] [{record.Time:HH:mm:ss}] {record.FirstLine}", DebugStyles.Line)) selected = record;
                Immediate.Tint = Color.White;
            }
        }

        // Opened before the check for a selection, so the list above keeps its height when nothing
        // is selected. The early return still closes the scroll view and then the box.
        using var box = Immediate.Box(height: 160);
        using var scroll = Immediate.Scroll(ref scrollCurrentLogView);
        if (selected is null) return;
        Immediate.Tint = DebugStyles.ColorOf(selected.Severity);
        Immediate.Label($"{selected.message}\n\n{selected.stackTrace}");
        Immediate.Tint = Color.White;
    }

    // ---- System information ----------------------------------------------------------------------------------

    private void DrawPage(string page)
    {
        Immediate.Label($"{page} Information");
        using (Immediate.Box(height: Immediate.Fill))
        {
            using var scroll = Immediate.Scroll(ref scrollSystemView);
            // Text() is called anew in each pass, and only for facts of the open page, so the
            // values stay current.
            foreach (var fact in DiagnosticValues.OfDebuggerWin)
                if (fact.Group == page) Immediate.Label(fact.Label + fact.Text());
        }

        switch (debugType)
        {
            case DebugType.Memory:
                if (Immediate.Button("卸载未使用的资源")) AssetStore.UnloadUnused();
                if (Immediate.Button("使用GC垃圾回收")) GC.Collect();
                break;
            case DebugType.Screen:
                if (Immediate.Button("全屏")) Screen.IsFullScreen = !Screen.IsFullScreen;
                break;
            case DebugType.Quality:
                // The button stands before the range check because && stops at the first false:
                // the other way round, it would vanish at level 0. The next line does the same at
                // the top, where 6 levels make 5 the highest.
                if (Immediate.Button("降低一级图形质量") && Quality.Level > 0) Quality.SetLevel(Quality.Level - 1, true);
                if (Immediate.Button("提升一级图形质量") && Quality.Level < Quality.Levels.Count - 1) Quality.SetLevel(Quality.Level + 1, true);
                break;
            case DebugType.Environment:
                if (Immediate.Button("退出程序")) Application.Quit("a developer chose it");
                break;
        }
    }
}
