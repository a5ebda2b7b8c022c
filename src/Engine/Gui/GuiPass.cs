using Engine.Graphics;
using Engine.Input;
using Engine.UI;

namespace Engine.Gui;

/// <summary>Runs the developer interface once a frame: calls the GUI hook of each enabled component, then draws the windows in order.</summary>
internal static class GuiPass
{
    /// <summary>The id of the invisible window for controls outside all windows.</summary>
    private const int FreeId = int.MinValue;

    private static readonly List<GuiWindow> windows = [];
    private static int topOrder;

    /// <summary>The component whose GUI hook is running.</summary>
    public static Behaviour? Owner { get; private set; }

    /// <summary>The window whose content is being drawn; null outside all windows.</summary>
    public static GuiWindow? Current { get; private set; }

    public static Matrix4x4 Matrix { get; set; } = Matrix4x4.Identity;

    /// <summary>The window that receives the next control: <see cref="Current"/>, otherwise an invisible one that covers the screen.</summary>
    public static GuiWindow Target
    {
        get
        {
            if (Current is not null) return Current;
            var size = new Vector2(GraphicsDevice.ScreenWidth, GraphicsDevice.ScreenHeight) / Matrix.M11;
            var free = Find(FreeId);
            if (free.LastFrame == Time.FrameCount && free.Open.Count > 0) return free;
            free.Order = -1;
            Open(free, new Rect(0, 0, size.X, size.Y), new Rect(0, 0, size.X, size.Y));
            return free;
        }
    }

    /// <summary>Whether the game's interface must ignore the mouse at a point: a tool window covers it, or a clickable control is hovered.</summary>
    public static bool Covers(Vector2 screenPoint)
    {
        if (GuiInput.IsOverControl) return true;
        foreach (var window in windows)
            if (window.Id != FreeId && window.Owner && IsOver(window, screenPoint)) return true;
        return false;
    }

    /// <summary>Whether a window's controls can be hovered and clicked at the mouse position: no other window covers them there.</summary>
    public static bool IsReachable(GuiWindow window) => GuiInput.Hovered == (window.Id == FreeId ? null : window);

    public static void Run()
    {
        if (!GraphicsDevice.IsReady) return;
        FindHovered();
        Keyboard.IsToolRunning = true;
        FrameHooks.RunGuis(Run);
        Keyboard.IsToolRunning = false;
        GuiInput.EndFrame();
        TextSizes.ForgetOld();
        windows.RemoveAll(static window => window.LastFrame != Time.FrameCount);
        if (windows.Count == 0) return;
        ScreenPainter.Begin();
        windows.Sort(static (a, b) => a.Order.CompareTo(b.Order));
        foreach (var window in windows) window.Painter.End();
        ScreenPainter.End();
    }

    /// <summary>Runs the GUI hook of one component, after resetting the tints and other settings of <see cref="Immediate"/>.</summary>
    private static void Run(Behaviour behaviour)
    {
        Owner = behaviour;
        Matrix = Matrix4x4.Identity;
        Immediate.Reset();
        try
        {
            behaviour.OnGui();
        }
        finally
        {
            Owner = null;
            Current = null;
        }
    }

    public static Rect ShowWindow(int id, Rect rect, string title, Action<int> content)
    {
        var window = Find(id);
        if (window.Order == 0 || (Mouse.WasPressed(MouseButton.Left) && GuiInput.Hovered == window)) window.Order = ++topOrder;
        rect = rect with { X = rect.X + window.Dragged.X, Y = rect.Y + window.Dragged.Y };
        window.Dragged = default;

        var outer = Current;
        Current = window;
        DrawFrame(window, rect, title);
        try
        {
            content(id);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, Owner);
        }
        finally
        {
            window.CloseAll(0);
            Immediate.Reset();
            Current = outer;
        }

        return rect;
    }

    private static void DrawFrame(GuiWindow window, Rect rect, string title)
    {
        const float titleHeight = 26;
        var style = GuiStyles.Window;
        float top = style.Padding.Y + (title.Length > 0 ? titleHeight : 0);
        Open(window, rect, new Rect(rect.X + style.Padding.X, rect.Y + top, rect.Width - (style.Padding.X * 2), rect.Height - top - style.Padding.Y));
        window.Painter.Box(rect, style.Background, style.Line, style.Radius);
        window.Painter.PushClip(rect);
        if (title.Length > 0) Immediate.DrawTitle(rect with { Height = titleHeight + 4 }, title);
    }

    private static void Open(GuiWindow window, Rect rect, Rect room)
    {
        (window.Matrix, window.Place, window.LastFrame) = (Matrix, rect, Time.FrameCount);
        window.Painter.Begin(Matrix);
        window.Begin(room);
    }

    private static GuiWindow Find(int id)
    {
        foreach (var window in windows)
            if (window.Id == id && ReferenceEquals(window.Owner, Owner)) return window;
        var made = new GuiWindow(Owner, id);
        windows.Add(made);
        return made;
    }

    private static void FindHovered()
    {
        GuiWindow? top = null;
        foreach (var window in windows)
            if (window.Id != FreeId && (top is null || window.Order > top.Order) && IsOver(window, Mouse.Position)) top = window;
        GuiInput.Hovered = top;
    }

    private static bool IsOver(GuiWindow window, Vector2 screenPoint)
    {
        var pixel = new Vector2(screenPoint.X, GraphicsDevice.ScreenHeight - screenPoint.Y);
        return window.Place.Contains((pixel - new Vector2(window.Matrix.M41, window.Matrix.M42)) / window.Matrix.M11);
    }
}
