using Engine.UI;

namespace KX.Utility;

/// <summary>Rectangles of the interface as plain numbers, so that scripts make no vectors for them.</summary>
/// <remarks>A missing or destroyed rectangle is no error: nothing is set, and all numbers read as 0.</remarks>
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

    /// <summary>Width and height as they come out of anchors and size.</summary>
    [Exposed]
    public static void GetRectSize(this RectTransform? rect, out float x, out float y) => Split(rect ? rect.Rect.Size : default, out x, out y);

    private static void Split(Vector2 vector, out float x, out float y) => (x, y) = (vector.X, vector.Y);
}
