namespace Engine.UI;

/// <summary>Knows the canvases that are switched on, and tells them when what lies below them changes.</summary>
internal static class CanvasRegistry
{
    private static readonly List<Canvas> canvases = [];

    public static IReadOnlyList<Canvas> Canvases => canvases;

    public static void Add(Canvas canvas) => canvases.Add(canvas);

    public static void Remove(Canvas canvas) => canvases.Remove(canvas);

    /// <summary>An element came, went, moved in the hierarchy or changed its part in it.</summary>
    public static void OnHierarchyChanged(RectTransform changed)
    {
        for (Transform? at = changed; at is not null; at = at.Parent)
            if (at is RectTransform { Canvas: { } canvas }) canvas.MarkOrderDirty();
    }
}
