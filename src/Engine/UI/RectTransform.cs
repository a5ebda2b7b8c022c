using Engine.UI.Layout;

namespace Engine.UI;

/// <summary>Positions a rectangle relative to its parent's, by anchors, a pivot and offsets.</summary>
/// <remarks>
/// The anchors are points of the parent's rectangle, 0 to 1. If they differ along an axis, the rectangle stretches with
/// the parent, and <see cref="SizeDelta"/> is added to the distance between them.
/// </remarks>
[Exposed]
public sealed class RectTransform : Transform
{
    private Rect rect;

    [Exposed, Stored] public Vector2 AnchorMin { get; set => Change(ref field, value); } = new(0.5f);

    [Exposed, Stored] public Vector2 AnchorMax { get; set => Change(ref field, value); } = new(0.5f);

    /// <summary>The point of the rectangle, 0 to 1, that its position refers to, and the centre of rotation and scaling.</summary>
    [Exposed, Stored] public Vector2 Pivot { get; set => Change(ref field, value); } = new(0.5f);

    [Exposed, Stored] public Vector2 SizeDelta { get; set => Change(ref field, value); } = new(100);

    /// <summary>The position of the pivot relative to the anchors. If the anchors differ, it is relative to a point between them, which the pivot
    /// determines: for a pivot of 0.5, the middle.</summary>
    [Exposed, Stored] public Vector2 AnchoredPosition { get; set => Change(ref field, value); }

    /// <summary>The distance behind the parent's plane.</summary>
    [Exposed, Stored] public float Depth { get; set => Change(ref field, value); }

    /// <summary>The lower left corner relative to the lower anchor.</summary>
    [Exposed]
    public Vector2 OffsetMin
    {
        get => AnchoredPosition - (SizeDelta * Pivot);
        set
        {
            var change = value - OffsetMin;
            SizeDelta = SizeDelta - change;
            AnchoredPosition = AnchoredPosition + (change * (Vector2.One - Pivot));
        }
    }

    /// <summary>The upper right corner relative to the upper anchor.</summary>
    [Exposed]
    public Vector2 OffsetMax
    {
        get => AnchoredPosition + (SizeDelta * (Vector2.One - Pivot));
        set
        {
            var change = value - OffsetMax;
            SizeDelta = SizeDelta + change;
            AnchoredPosition = AnchoredPosition + (change * Pivot);
        }
    }

    /// <summary>The rectangle in local space, with the pivot as its origin.</summary>
    [Exposed]
    public Rect Rect
    {
        get
        {
            Resolve();
            return rect;
        }
    }

    /// <summary>The position of the pivot in the parent's space. Setting it changes <see cref="AnchoredPosition"/> and <see cref="Depth"/>.</summary>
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
            AnchoredPosition = new Vector2(value.X, value.Y) - AnchorReference(ParentRect);
            Depth = value.Z;
        }
    }

    /// <summary>The canvas component on this object; null if there is none, or if it was never enabled.</summary>
    internal Canvas? Canvas { get; set; }

    /// <summary>Whether a layout group or a size fitter was ever enabled on this object.</summary>
    internal bool HasLayout { get; set; }

    internal Rect ParentRect => Parent is RectTransform parent ? parent.Rect : default;

    // ---- Positioning -----------------------------------------------------------------------------------------

    /// <summary>Stretches the rectangle to its parent's, with margins.</summary>
    [Exposed]
    public void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0)
    {
        AnchorMin = Vector2.Zero;
        AnchorMax = Vector2.One;
        OffsetMin = new Vector2(left, bottom);
        OffsetMax = new Vector2(-right, -top);
    }

    /// <summary>Anchors the rectangle to one edge of the parent, at a distance inwards, and sets its size along that axis.</summary>
    [Exposed]
    public void SetInsetFromParentEdge(RectEdge edge, float inset, float size)
    {
        int axis = edge is RectEdge.Left or RectEdge.Right ? 0 : 1;
        bool far = edge is RectEdge.Right or RectEdge.Top;
        AnchorMin = With(AnchorMin, axis, far ? 1 : 0);
        AnchorMax = With(AnchorMax, axis, far ? 1 : 0);
        SizeDelta = With(SizeDelta, axis, size);
        float fromEdge = far ? -inset - (size * (1 - Pivot[axis])) : inset + (size * Pivot[axis]);
        AnchoredPosition = With(AnchoredPosition, axis, fromEdge);
    }

    /// <summary>Sets the size along one axis (0 width, 1 height), independent of the anchors.</summary>
    [Exposed]
    public void SetSize(int axis, float size) =>
        SizeDelta = With(SizeDelta, axis, size - (ParentRect.Size[axis] * (AnchorMax[axis] - AnchorMin[axis])));

    public void SetSize(Vector2 size) => SizeDelta = size - (ParentRect.Size * (AnchorMax - AnchorMin));

    // ---- Corners and points ----------------------------------------------------------------------------------

    /// <summary>Returns the four corners: bottom left, top left, top right, bottom right.</summary>
    public void GetLocalCorners(Span<Vector3> corners)
    {
        var at = Rect;
        corners[0] = new Vector3(at.X, at.Y, 0);
        corners[1] = new Vector3(at.X, at.YMax, 0);
        corners[2] = new Vector3(at.XMax, at.YMax, 0);
        corners[3] = new Vector3(at.XMax, at.Y, 0);
    }

    /// <summary>Returns the four corners: bottom left, top left, top right, bottom right.</summary>
    public void GetWorldCorners(Span<Vector3> corners)
    {
        GetLocalCorners(corners);
        var matrix = WorldMatrix;
        for (int i = 0; i < 4; i++) corners[i] = Vector3.Transform(corners[i], matrix);
    }

    /// <summary>Returns the rectangle in the space of another object with the same rotation.</summary>
    [Exposed]
    public Rect RectIn(Transform other)
    {
        var min = ConvertPoint(new Vector3(Rect.Min, 0), this, other);
        var max = ConvertPoint(new Vector3(Rect.Max, 0), this, other);
        return new Rect(min.X, min.Y, max.X - min.X, max.Y - min.Y);
    }

    /// <summary>Converts a point between the local spaces of two objects with the same rotation. Between an object and its ancestor, it avoids
    /// world space, where a scale of zero would lose the position.</summary>
    private static Vector3 ConvertPoint(Vector3 point, Transform from, Transform to)
    {
        if (from == to) return point;
        if (from.IsChildOf(to)) return ConvertPoint(from.LocalPosition + (point * from.LocalScale), from.Parent!, to);
        if (to.IsChildOf(from)) return Mathx.DivideOrZero(ConvertPoint(point, from, to.Parent!) - to.LocalPosition, to.LocalScale);
        return to.InverseTransformPoint(from.TransformPoint(point));
    }

    /// <summary>Converts a screen position to a point in local space. Returns false without a canvas, or if the canvas isn't in
    /// front of its camera there.</summary>
    [Exposed]
    public bool TryFindPoint(Vector2 screenPoint, out Vector2 point)
    {
        point = default;
        if (FindCanvas() is not { } canvas || !canvas.TryFindPoint(screenPoint, out var onCanvas)) return false;
        var local = InverseTransformPoint(canvas.RectTransform.TransformPoint(new Vector3(onCanvas, 0)));
        point = new Vector2(local.X, local.Y);
        return true;
    }

    /// <summary>Whether the rectangle contains a screen position, as seen by its canvas's camera.</summary>
    /// <param name="screenPoint">In pixels from the bottom left.</param>
    [Exposed]
    public bool ContainsScreenPoint(Vector2 screenPoint) => TryFindPoint(screenPoint, out var point) && Rect.Contains(point);

    // ---- Internal --------------------------------------------------------------------------------------------

    /// <summary>Returns the rectangle in screen pixels, for an object without rotation; empty without a canvas.</summary>
    internal Rect FindScreenRect()
    {
        if (FindCanvas() is not { } canvas) return default;
        Span<Vector3> corners = stackalloc Vector3[4];
        GetWorldCorners(corners);
        return Rect.FromMinMax(canvas.ToScreen(corners[0]), canvas.ToScreen(corners[2]));
    }

    private Canvas? FindCanvas()
    {
        for (Transform? at = this; at is not null; at = at.Parent)
            if (at is RectTransform { Canvas: { } canvas }) return canvas;
        return null;
    }

    protected override void BeforeResolve()
    {
        var parentRect = ParentRect;
        var size = (parentRect.Size * (AnchorMax - AnchorMin)) + SizeDelta;
        if (size != rect.Size) LayoutSystem.OnResized(this);
        rect = new Rect(-Pivot.X * size.X, -Pivot.Y * size.Y, size.X, size.Y);
        SetResolvedPosition(new Vector3(AnchorReference(parentRect) + AnchoredPosition, Depth));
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
        parentRect.Min + (parentRect.Size * (AnchorMin + ((AnchorMax - AnchorMin) * Pivot)));

    private void Change<T>(ref T field, T value) where T : IEquatable<T>
    {
        if (field.Equals(value)) return;
        field = value;
        MarkChanged();
    }

    private static Vector2 With(Vector2 vector, int axis, float value) =>
        axis == 0 ? new Vector2(value, vector.Y) : new Vector2(vector.X, value);
}
