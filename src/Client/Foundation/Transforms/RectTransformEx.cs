using Engine.UI;
using KX.Game;

namespace KX.Utility;

/// <summary>Reads and sets UI rectangles as single numbers, so that scripts allocate no vectors.</summary>
/// <remarks>Scripts may pass a missing or destroyed rectangle: nothing is set, and all numbers read as 0.</remarks>
[Exposed]
public static class RectTransformEx
{
    [Exposed]
    public static void SetSizeDelta(this RectTransform? rect, float x, float y)
    {
        if (rect) rect.SizeDelta = new Vector2(x, y);
    }

    [Exposed]
    public static void GetSizeDelta(this RectTransform? rect, out float x, out float y) => Split(rect ? rect.SizeDelta : default, out x, out y);

    [Exposed]
    public static void SetPivot(this RectTransform? rect, float x, float y)
    {
        if (rect) rect.Pivot = new Vector2(x, y);
    }

    [Exposed]
    public static void GetPivot(this RectTransform? rect, out float x, out float y) => Split(rect ? rect.Pivot : default, out x, out y);

    [Exposed]
    public static void SetAnchoredPosition(this RectTransform? rect, float x, float y)
    {
        if (rect) rect.AnchoredPosition = new Vector2(x, y);
    }

    [Exposed]
    public static void GetAnchoredPosition(this RectTransform? rect, out float x, out float y) =>
        Split(rect ? rect.AnchoredPosition : default, out x, out y);

    [Exposed]
    public static void SetAnchorMin(this RectTransform? rect, float x, float y)
    {
        if (rect) rect.AnchorMin = new Vector2(x, y);
    }

    [Exposed]
    public static void GetAnchorMin(this RectTransform? rect, out float x, out float y) => Split(rect ? rect.AnchorMin : default, out x, out y);

    [Exposed]
    public static void SetAnchorMax(this RectTransform? rect, float x, float y)
    {
        if (rect) rect.AnchorMax = new Vector2(x, y);
    }

    [Exposed]
    public static void GetAnchorMax(this RectTransform? rect, out float x, out float y) => Split(rect ? rect.AnchorMax : default, out x, out y);

    /// <summary>Returns the actual width and height, which result from the anchors, the parent's size and the size delta.</summary>
    [Exposed]
    public static void GetRectSize(this RectTransform? rect, out float x, out float y) => Split(rect ? rect.Rect.Size : default, out x, out y);

    // ---- Within the parent -----------------------------------------------------------------------------------

    /// <summary>
    /// Anchors a rectangle to an edge or corner of its parent, and sets its anchored position. An edge affects the anchors of one axis only, and
    /// <see cref="AnchorType.Center"/> none. Keeps the size delta.
    /// </summary>
    internal static void AnchorTo(this RectTransform rect, AnchorType anchor, Vector2 offset)
    {
        var size = rect.SizeDelta;
        if (anchor is AnchorType.Left or AnchorType.LeftTop or AnchorType.LeftBottom) rect.SetInsetFromParentEdge(RectEdge.Left, 0, 0);
        if (anchor is AnchorType.Right or AnchorType.RightTop or AnchorType.RightBottom) rect.SetInsetFromParentEdge(RectEdge.Right, 0, 0);
        if (anchor is AnchorType.Top or AnchorType.LeftTop or AnchorType.RightTop) rect.SetInsetFromParentEdge(RectEdge.Top, 0, 0);
        if (anchor is AnchorType.Bottom or AnchorType.LeftBottom or AnchorType.RightBottom) rect.SetInsetFromParentEdge(RectEdge.Bottom, 0, 0);
        if (Enum.IsDefined(anchor)) rect.AnchoredPosition = offset;
        rect.SizeDelta = size;
    }

    /// <summary>Copies anchors, position, size and pivot from another rectangle.</summary>
    internal static void CopyLayoutFrom(this RectTransform rect, RectTransform other)
    {
        rect.AnchorMax = other.AnchorMax;
        rect.AnchorMin = other.AnchorMin;
        rect.AnchoredPosition = other.AnchoredPosition;
        rect.SizeDelta = other.SizeDelta;
        rect.Pivot = other.Pivot;
    }

    private static void Split(Vector2 vector, out float x, out float y) => (x, y) = (vector.X, vector.Y);
}
