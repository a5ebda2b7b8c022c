using Engine.Graphics;
using Engine.UI.Controls;
using Engine.UI.Layout;

namespace Engine.UI;

/// <summary>The list of enabled canvases. Updates them in each frame, and draws those that no camera draws.</summary>
internal static class CanvasRegistry
{
    private static readonly List<Canvas> canvases = [];
    private static readonly List<Canvas> sorted = [];

    public static IReadOnlyList<Canvas> Canvases => canvases;

    public static void Add(Canvas canvas)
    {
        if (canvases.Count == 0)
        {
            GameLoop.Add(FramePhase.Layout, Update);
            GameLoop.Add(FramePhase.BeforeRender, Refresh);
            GameLoop.Add(FramePhase.Interface, DrawOverScreen);
        }

        canvases.Add(canvas);
    }

    public static void Remove(Canvas canvas)
    {
        if (!canvases.Remove(canvas) || canvases.Count > 0) return;
        GameLoop.Remove(FramePhase.Layout, Update);
        GameLoop.Remove(FramePhase.BeforeRender, Refresh);
        GameLoop.Remove(FramePhase.Interface, DrawOverScreen);
    }

    /// <summary>Makes all canvases above an object collect their elements again. To be called after the object's components, parent, children or
    /// activity have changed.</summary>
    public static void OnHierarchyChanged(RectTransform changed)
    {
        for (Transform? at = changed; at is not null; at = at.Parent)
            if (at is RectTransform { Canvas: { } canvas }) canvas.MarkOrderDirty();
    }

    /// <summary>Adds the elements that the pointer can hit at a screen position to a list, topmost first.</summary>
    public static void FindHits(Vector2 screenPoint, List<Graphic> into)
    {
        SortFrontFirst();
        foreach (var canvas in sorted)
            if (canvas.TryFindPoint(screenPoint, out var point)) canvas.Content.FindHits(point, into);
    }

    /// <summary>Updates the sizes, layouts and meshes of all canvases, once per frame.</summary>
    internal static void Update()
    {
        // Callbacks during layout and mesh building may add canvases.
        for (int i = 0; i < canvases.Count; i++) canvases[i].FitToScreen();
        LayoutSystem.Run();
        InputField.UpdateFocused();
        for (int i = 0; i < canvases.Count; i++)
            if (canvases[i].IsDrawnAlone) canvases[i].Update();
    }

    internal static void Refresh()
    {
        if (!GraphicsDevice.IsReady) return;
        foreach (var canvas in canvases)
            if (canvas.IsDrawnAlone) canvas.Refresh();
    }

    internal static void DrawOverScreen()
    {
        if (!GraphicsDevice.IsReady) return;
        SortFrontFirst();
        ScreenPainter.Begin();
        for (int i = sorted.Count - 1; i >= 0; i--)
            if (sorted[i].IsOverlay) ScreenPainter.Draw(sorted[i].Refresh(), sorted[i].RectTransform.WorldMatrix);
        ScreenPainter.End();
    }

    private static void SortFrontFirst()
    {
        sorted.Clear();
        foreach (var canvas in canvases)
        {
            if (!canvas.IsDrawnAlone) continue;
            int index = sorted.Count;
            while (index > 0 && IsInFront(canvas, sorted[index - 1])) index--;
            sorted.Insert(index, canvas);
        }
    }

    private static bool IsInFront(Canvas canvas, Canvas other)
    {
        var (mode, otherMode) = (canvas.RootCanvas.Mode, other.RootCanvas.Mode);
        if (mode != otherMode) return mode < otherMode;
        if (canvas.SortingOrder != other.SortingOrder) return canvas.SortingOrder > other.SortingOrder;
        return mode != CanvasMode.World || canvas.CameraDistance <= other.CameraDistance;
    }
}
