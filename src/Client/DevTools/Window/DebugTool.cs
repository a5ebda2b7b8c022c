using System.Text;
using Engine.Graphics;
using Engine.Gui;
using Engine.Input;
using Engine.UI.Events;
using KX.Core;

namespace KX.DevTools;

/// <summary>Whether a window that is part of a scene is visible from the start.</summary>
public enum ShowType
{
    /// <summary>The window is visible only in builds for developers.</summary>
    Auto,
    Show,
    Hide,
}

/// <summary>
/// The developers' window over the running game. Minimized, it shows a few values; open, it contains all panels. F12 switches between the
/// two.
/// </summary>
public sealed class DebugTool : Framework.MonoSingleton<DebugTool>
{
    private const float DEFAULT_ICON_X = 10;
    private const float DEFAULT_ICON_Y = 10;
    private const float ICON_WIDTH = 150;
    private const float ICON_LINE_HEIGHT = 20;

    /// <summary>The screen height for which the window is laid out. It is scaled to the real height.</summary>
    private const float WINDOW_HEIGHT = 720;

    private static readonly Rect dragRect = new(0, 0, float.MaxValue, 25);

    private readonly FPSCounter fPSConter = new();
    private readonly StringBuilder builder = new();
    private readonly DebugPanelRoot root;
    private readonly DebugConsolePanel console = new();
    private readonly PlayerPrefsFloat iconX = new("DebugWindow.iconX", DEFAULT_ICON_X);
    private readonly PlayerPrefsFloat iconY = new("DebugWindow.iconY", DEFAULT_ICON_Y);
    private bool isSmall = true;
    private string? status;

    public DebugTool()
    {
        root = PanelTree.Create(console);
        if (IsOffScreen(iconRect)) ResetSize();
    }

    [Stored] public ShowType show { get; set; }

    // ---- Values in the minimized window ----------------------------------------------------------------------

    public PlayerPrefsBool showFPS { get; } = new("DebugWindow.showFPS", true);

    public PlayerPrefsBool showMono { get; } = new("DebugWindow.showMono", false);

    public PlayerPrefsBool showNative { get; } = new("DebugWindow.showNative", false);

    public PlayerPrefsBool showLua { get; } = new("DebugWindow.showLua", false);

    // ---- Hidden, minimized or open ---------------------------------------------------------------------------

    /// <summary>Whether the window is shown, even if minimized. Showing it for the first time creates it.</summary>
    public static bool visible
    {
        get => hasInstance && instance.Enabled;
        set
        {
            if (value != visible) instance.Enabled = value;
        }
    }

    public static bool isOpen => visible && !instance.minimize;

    public bool minimize
    {
        get => isSmall;
        set
        {
            if (value == isSmall) return;
            isSmall = value;
            UpdateInputBlocking();
            if (!Enabled) return;
            if (value) root.OnLeave();
            else root.OnEnter();
        }
    }

    private static float windowScale => GraphicsDevice.ScreenHeight / WINDOW_HEIGHT;

    private static Rect windowRect => new(0, 0, GraphicsDevice.ScreenWidth / windowScale, WINDOW_HEIGHT);

    private float iconButtonHeight => ICON_LINE_HEIGHT * (1 + Count(showFPS) + Count(showMono) + Count(showNative) + Count(showLua));

    private Rect iconRect
    {
        get => new(iconX, iconY, ICON_WIDTH, iconButtonHeight + 35);
        set
        {
            iconX.Set(value.X);
            iconY.Set(value.Y);
        }
    }

    /// <summary>
    /// Lets the game show and hide the window from now on. Builds for developers show it at once, so that errors at startup are visible, and start
    /// the remote log.
    /// </summary>
    public static void Start()
    {
        DeveloperTools.Shown += static isShown => visible = isShown;
        if (!ClientBuild.IsForDevelopers) return;
        visible = true;
        if (RemoteLog.Start() is { } viewer) Facade.Over += viewer.Dispose;
    }

    public void AddPanel(string path, DebugPanel panel) => root.AddPanel(path, panel);

    /// <summary>Moves the minimized window back to the upper left corner.</summary>
    public void ResetSize() => iconRect = new Rect(DEFAULT_ICON_X, DEFAULT_ICON_Y, 0, 0);

    // ----------------------------------------------------------------------------------------------------------

    protected override void OnAdded()
    {
        base.OnAdded();
        if (show == ShowType.Hide || (show == ShowType.Auto && !ClientBuild.IsForDevelopers)) Enabled = false;
    }

    protected override void OnEnable()
    {
        UpdateInputBlocking();
        root.OnEnable();
        if (!minimize) root.OnEnter();
    }

    protected override void OnDisable()
    {
        UpdateInputBlocking();
        if (!minimize) root.OnLeave();
        root.OnDisable();
    }

    protected override void OnFrame()
    {
        if (fPSConter.Update()) status = null;
    }

    protected override void OnGui()
    {
        if (Keyboard.WasPressed(Key.F12)) minimize = !minimize;
        Immediate.Matrix = Matrix4x4.CreateScale(windowScale);
        if (minimize) iconRect = Immediate.Window(0, iconRect, DrawIcon, "<b>DEBUG TOOL</b>");
        else Immediate.Window(0, windowRect, DrawWindow, "<b>DEBUG TOOL</b>");
    }

    private void DrawWindow(int id)
    {
        Immediate.DragWindow(dragRect);
        root.OnGUI();
    }

    private void DrawIcon(int id)
    {
        Immediate.DragWindow(dragRect);
        Immediate.Tint = DebugStyles.ColorOf(console.errorCount > 0 ? LogSeverity.Error : console.warningCount > 0 ? LogSeverity.Warning : LogSeverity.Info);
        if (Immediate.Button(new Rect(iconX + 5, iconY + 30, ICON_WIDTH - 10, iconButtonHeight), status ??= GetStatusText())) minimize = false;
        Immediate.Tint = Color.White;
    }

    /// <summary>Returns the text of the minimized window: the values that are switched on, one per line.</summary>
    private string GetStatusText()
    {
        builder.Clear();
        if (showFPS) builder.AppendLine($"<b>FPS:{MathF.Round(fPSConter.FPS):00} MIN:{MathF.Round(fPSConter.minFPS):00}</b>");
        if (showMono) builder.AppendLine($"<b>Mono:{DebugToolUtil.ToMB(MemoryUse.Managed):0.00}MB</b>");
        if (showNative) builder.AppendLine($"<b>Native:{DebugToolUtil.ToMB(MemoryUse.Process):0.00}MB</b>");
        if (showLua) builder.AppendLine($"<b>Lua:{DebugToolUtil.GetLuaMemoryMB():0.00}MB</b>");
        return builder.ToString().TrimEnd();
    }

    /// <summary>Blocks the keyboard and the interface of the game while the window is open, and unblocks them otherwise.</summary>
    private void UpdateInputBlocking()
    {
        Keyboard.IsClaimed = IsActiveAndEnabled && !minimize;
        if (EventSystem.Current is not { } system) return;
        if (Keyboard.IsClaimed) system.Select(null);
        system.Enabled = !Keyboard.IsClaimed;
    }

    private static bool IsOffScreen(Rect rect)
    {
        const float edge = 10;
        var screen = windowRect;
        return rect.X > screen.XMax - edge || rect.XMax < edge || rect.Y > screen.YMax - edge || rect.YMax < edge;
    }

    private static int Count(bool line) => line ? 1 : 0;
}
