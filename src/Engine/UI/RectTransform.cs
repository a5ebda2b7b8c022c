using Engine.UI.Layout;

namespace Engine.UI;

/// <summary>Places a rectangle relative to its parent's: by anchors that follow the parent, a pivot, and offsets from them.</summary>
/// <remarks>
/// The anchors are points of the parent's rectangle, 0 to 1. Where they lie apart on an axis, the rectangle stretches with
/// the parent and <see cref="SizeDelta"/> is what it is larger than the stretch between them.
/// </remarks>
[Exposed]
public sealed class RectTransform : Transform
{
    private Vector2 anchorMin = new(0.5f);
    private Vector2 anchorMax = new(0.5f);
    private Vector2 pivot = new(0.5f);
    private Vector2 sizeDelta = new(100);
    private Vector2 anchoredPosition;
    private float depth;
    private Rect rect;

    [Exposed, Stored]
    public Vector2 AnchorMin
    {
        get => anchorMin;
        set => Change(ref anchorMin, value);
    }

    [Exposed, Stored]
    public Vector2 AnchorMax
    {
        get => anchorMax;
        set => Change(ref anchorMax, value);
    }

    /// <summary>The point of the rectangle, 0 to 1, that is placed, turned and scaled about.</summary>
    [Exposed, Stored]
    public Vector2 Pivot
    {
        get => pivot;
        set => Change(ref pivot, value);
    }

    [Exposed, Stored]
    public Vector2 SizeDelta
    {
        get => sizeDelta;
        set => Change(ref sizeDelta, value);
    }

    /// <summary>Where the pivot lies, seen from the anchors.</summary>
    [Exposed, Stored]
    public Vector2 AnchoredPosition
    {
        get => anchoredPosition;
        set => Change(ref anchoredPosition, value);
    }

    /// <summary>How far the rectangle lies behind its parent's plane.</summary>
    [Exposed, Stored]
    public float Depth
    {
        get => depth;
        set
        {
            if (depth == value) return;
            depth = value;
            MarkChanged();
        }
    }

    /// <summary>The lower left corner, seen from the lower anchor.</summary>
    [Exposed]
    public Vector2 OffsetMin
    {
        get => anchoredPosition - (sizeDelta * pivot);
        set
        {
            var change = value - OffsetMin;
            SizeDelta = sizeDelta - change;
            AnchoredPosition = anchoredPosition + (change * (Vector2.One - pivot));
        }
    }

    /// <summary>The upper right corner, seen from the upper anchor.</summary>
    [Exposed]
    public Vector2 OffsetMax
    {
        get => anchoredPosition + (sizeDelta * (Vector2.One - pivot));
        set
        {
            var change = value - OffsetMax;
            SizeDelta = sizeDelta + change;
            AnchoredPosition = anchoredPosition + (change * pivot);
        }
    }

    /// <summary>The rectangle in its own space, where the pivot is the origin.</summary>
    [Exposed]
    public Rect Rect
    {
        get
        {
            Resolve();
            return rect;
        }
    }

    /// <summary>Comes out of the anchors; setting it moves <see cref="AnchoredPosition"/> accordingly.</summary>
    [Exposed]
    public override Vector3 LocalPosition
    {
        get
        {
            Resolve();
            return base.LocalPosition;
        }
        set
        {
            var anchored = new Vector2(value.X, value.Y) - AnchorReference(ParentRect);
            if (depth == value.Z && anchoredPosition == anchored) return;
            (depth, anchoredPosition) = (value.Z, anchored);
            MarkChanged();
        }
    }

    /// <summary>The canvas on this object itself.</summary>
    internal Canvas? Canvas { get; set; }

    /// <summary>A layout group or a size fitter is, or was, on this object.</summary>
    internal bool HasLayout { get; set; }

    internal Rect ParentRect => Parent is RectTransform parent ? parent.Rect : default;

    // ---- Placing ---------------------------------------------------------------------------------------------

    /// <summary>Fills the parent but for margins at its edges.</summary>
    [Exposed]
    public void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0)
    {
        AnchorMin = Vector2.Zero;
        AnchorMax = Vector2.One;
        OffsetMin = new Vector2(left, bottom);
        OffsetMax = new Vector2(-right, -top);
    }

    /// <summary>Ties the rectangle to one edge of the parent, at a distance from it and with a fixed size.</summary>
    [Exposed]
    public void SetInsetFromParentEdge(RectEdge edge, float inset, float size)
    {
        int axis = edge is RectEdge.Left or RectEdge.Right ? 0 : 1;
        bool far = edge is RectEdge.Right or RectEdge.Top;
        AnchorMin = With(anchorMin, axis, far ? 1 : 0);
        AnchorMax = With(anchorMax, axis, far ? 1 : 0);
        SizeDelta = With(sizeDelta, axis, size);
        float fromEdge = far ? -inset - (size * (1 - pivot[axis])) : inset + (size * pivot[axis]);
        AnchoredPosition = With(anchoredPosition, axis, fromEdge);
    }

    /// <summary>Gives the rectangle a size along one axis (0 across, 1 up), whatever its anchors are.</summary>
    [Exposed]
    public void SetSize(int axis, float size) =>
        SizeDelta = With(sizeDelta, axis, size - (ParentRect.Size[axis] * (anchorMax[axis] - anchorMin[axis])));

    public void SetSize(Vector2 size) => SizeDelta = size - (ParentRect.Size * (anchorMax - anchorMin));

    // ---- Corners and points ----------------------------------------------------------------------------------

    /// <summary>Fills in four corners: bottom left, top left, top right, bottom right.</summary>
    public void GetLocalCorners(Span<Vector3> corners)
    {
        var at = Rect;
        corners[0] = new Vector3(at.X, at.Y, 0);
        corners[1] = new Vector3(at.X, at.YMax, 0);
        corners[2] = new Vector3(at.XMax, at.YMax, 0);
        corners[3] = new Vector3(at.XMax, at.Y, 0);
    }

    /// <summary>Fills in four corners: bottom left, top left, top right, bottom right.</summary>
    public void GetWorldCorners(Span<Vector3> corners)
    {
        GetLocalCorners(corners);
        var matrix = WorldMatrix;
        for (int i = 0; i < 4; i++) corners[i] = Vector3.Transform(corners[i], matrix);
    }

    // ---- For the layer ---------------------------------------------------------------------------------------

    protected override void BeforeResolve()
    {
        var parentRect = ParentRect;
        var size = (parentRect.Size * (anchorMax - anchorMin)) + sizeDelta;
        if (size != rect.Size) LayoutSystem.OnResized(this);
        rect = new Rect(-pivot.X * size.X, -pivot.Y * size.Y, size.X, size.Y);
        SetResolvedPosition(new Vector3(AnchorReference(parentRect) + anchoredPosition, depth));
    }

    protected override void OnParentChanged() => CanvasRegistry.OnHierarchyChanged(this);

    protected override void OnChildrenChanged()
    {
        CanvasRegistry.OnHierarchyChanged(this);
        LayoutSystem.MarkForRebuild(this);
    }

    internal override void Activate() => OnActivityChanged();

    internal override void Deactivate() => OnActivityChanged();

    internal override void TakePlaceOf(Transform old)
    {
        base.TakePlaceOf(old);
        LocalPosition = old.LocalPosition;
    }

    private void OnActivityChanged()
    {
        CanvasRegistry.OnHierarchyChanged(this);
        if (Parent is RectTransform parent) LayoutSystem.MarkForRebuild(parent);
    }

    private Vector2 AnchorReference(Rect parentRect) =>
        parentRect.Min + (parentRect.Size * (anchorMin + ((anchorMax - anchorMin) * pivot)));

    private void Change(ref Vector2 field, Vector2 value)
    {
        if (field == value) return;
        field = value;
        MarkChanged();
    }

    private static Vector2 With(Vector2 vector, int axis, float value) =>
        axis == 0 ? new Vector2(value, vector.Y) : new Vector2(vector.X, value);
}
