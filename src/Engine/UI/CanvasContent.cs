using System.Runtime.InteropServices;
using Engine.UI.Fonts;

namespace Engine.UI;

/// <summary>The elements of a canvas in drawing order, and the mesh built from them.</summary>
/// <remarks>
/// Each frame compares all elements with their last state, and updates only those that changed. The whole mesh is rebuilt when the
/// order changes, or when an element gets another texture or outgrows its range in the mesh.
/// </remarks>
internal sealed class CanvasContent(Canvas canvas)
{
    /// <summary>Frames for which a slightly changed scale must stay constant before glyphs are rendered for it, as it may be animated.</summary>
    private const int FramesToSettle = 4;
    private const float MaxLineWidth = 100_000;

    /// <summary>The glyphs of text in the world are rendered again when its size on the screen has changed by this factor.</summary>
    private const float ScaleTolerance = 1.1f;

    /// <summary>The maximum glyph size in pixels for text in the world. Larger text, directly in front of the camera, may be blurred.</summary>
    private const float MaxGlyphSize = 256;

    private static readonly Vector4 everywhere = new(-1e9f, -1e9f, 1e9f, 1e9f);

    private readonly List<Entry> entries = [];
    private readonly List<GroupNode> groups = [];
    private readonly List<MaskNode> masks = [];
    private Matrix4x4 toCanvas;
    private int canvasVersion;
    private bool orderChanged = true;

    /// <summary>An element, with the indices of its group and mask (0 for none). All data needed to detect changes is stored together, since every
    /// element is checked in every frame.</summary>
    private readonly record struct Entry(Graphic Graphic, RectTransform Rect, ElementMeshCache Drawn, bool IsText, int Group, int Mask);

    private record struct GroupNode(CanvasGroup? Group, int Parent, float Alpha);

    private record struct MaskNode(Mask? Mask, int Parent, Vector4 Clip);

    public CanvasMesh Mesh { get; } = new();

    public int Count => entries.Count;

    public void MarkOrderDirty() => orderChanged = true;

    public void Update()
    {
        if (orderChanged) Collect();
        FindCanvasSpace();
        UpdateGroups();
        UpdateMasks();

        bool fits = !orderChanged;
        int generation = GlyphAtlas.Shared.Generation;
        foreach (ref readonly var entry in CollectionsMarshal.AsSpan(entries)) fits &= UpdateElement(entry, generation);
        if (generation != GlyphAtlas.Shared.Generation)
        {
            // The glyph texture was repacked meanwhile: elements updated before still have the old texture coordinates.
            foreach (ref readonly var entry in CollectionsMarshal.AsSpan(entries)) fits &= UpdateElement(entry, GlyphAtlas.Shared.Generation);
        }

        if (!fits) Assemble();
        orderChanged = false;
    }

    /// <summary>Finds the elements that the pointer can hit at a point of the canvas, topmost first.</summary>
    public void FindHits(Vector2 point, List<Graphic> into)
    {
        bool isHittable = FindOuterGroups().AllowHits;
        for (int i = entries.Count - 1; i >= 0; i--)
        {
            var (graphic, _, _, _, group, mask) = entries[i];
            if (!graphic.RaycastTarget || !graphic.IsActiveAndEnabled || !IsInside(masks[mask].Clip, point) || !AllowsHits(group, isHittable)) continue;
            var matrix = graphic.RectTransform.WorldMatrix * toCanvas;
            if (!TryInvert(matrix, point, out var local) || !graphic.Hits(local)) continue;
            into.Add(graphic);
        }
    }

    // ---- Order -----------------------------------------------------------------------------------------------

    private void Collect()
    {
        entries.Clear();
        groups.Clear();
        masks.Clear();
        groups.Add(new GroupNode(null, -1, 1));
        masks.Add(new MaskNode(null, -1, everywhere));
        Collect(canvas.RectTransform, 0, 0);
    }

    private void Collect(Transform at, int group, int mask)
    {
        var components = at.GameObject.Components;
        Graphic? graphic = null;
        for (int i = 0; i < components.Count; i++)
        {
            switch (components[i])
            {
                case Canvas { IsActiveAndEnabled: false }:
                    return;
                case Canvas other when other != canvas && other.IsDrawnAlone:
                    return;
                case CanvasGroup { IsActiveAndEnabled: true } found:
                    groups.Add(new GroupNode(found, group, 1));
                    group = groups.Count - 1;
                    break;
                case Graphic { IsActiveAndEnabled: true } found:
                    graphic = found;
                    break;
                case Mask { IsActiveAndEnabled: true } found:
                    masks.Add(new MaskNode(found, mask, everywhere));
                    mask = masks.Count - 1;
                    break;
            }
        }

        if (graphic is not null)
        {
            graphic.Canvas = canvas;
            entries.Add(new Entry(graphic, graphic.RectTransform, graphic.Drawn, graphic.DrawKind == DrawKind.Glyph, group, mask));
        }

        for (int i = 0; i < at.ChildCount; i++)
            if (at.GetChild(i) is { GameObject.ActiveInHierarchy: true } child) Collect(child, group, mask);
    }

    // ---- Inherited values ------------------------------------------------------------------------------------

    private void FindCanvasSpace()
    {
        if (canvasVersion == canvas.RectTransform.Version) return;
        canvasVersion = canvas.RectTransform.Version;
        if (!Matrix4x4.Invert(canvas.RectTransform.WorldMatrix, out toCanvas)) toCanvas = default;
    }

    private void UpdateGroups()
    {
        groups[0] = groups[0] with { Alpha = FindOuterGroups().Alpha };
        for (int i = 1; i < groups.Count; i++)
        {
            var (group, parent, _) = groups[i];
            float above = group!.IgnoreParentGroups ? 1 : groups[parent].Alpha;
            groups[i] = groups[i] with { Alpha = above * group.Alpha };
        }
    }

    /// <summary>Returns the effect of the canvas groups around a nested canvas: their opacity, and whether the pointer can hit it.</summary>
    private (float Alpha, bool AllowHits) FindOuterGroups()
    {
        var (alpha, allowHits) = (1f, true);
        for (var at = canvas.IsRoot ? null : canvas.Transform.Parent; at is not null; at = at.Parent)
        {
            if (at.GetComponent<CanvasGroup>() is not { IsActiveAndEnabled: true } group) continue;
            alpha *= group.Alpha;
            allowHits &= group.BlocksRaycasts;
            if (group.IgnoreParentGroups) break;
        }

        return (alpha, allowHits);
    }

    private void UpdateMasks()
    {
        masks[0] = masks[0] with { Clip = FindVisibleRect() };
        for (int i = 1; i < masks.Count; i++)
        {
            var (mask, parent, _) = masks[i];
            var rect = mask!.RectTransform.Rect;
            var matrix = mask.RectTransform.WorldMatrix * toCanvas;
            var a = Vector3.Transform(new Vector3(rect.Min, 0), matrix);
            var b = Vector3.Transform(new Vector3(rect.Max, 0), matrix);
            var outer = masks[parent].Clip;
            var clip = new Vector4(
                MathF.Max(outer.X, MathF.Min(a.X, b.X)), MathF.Max(outer.Y, MathF.Min(a.Y, b.Y)),
                MathF.Min(outer.Z, MathF.Max(a.X, b.X)), MathF.Min(outer.W, MathF.Max(a.Y, b.Y)));
            if (masks[i].Clip == clip) continue;
            masks[i] = masks[i] with { Clip = clip };
            orderChanged |= mask.StencilValue != 0;
        }
    }

    /// <summary>Returns the rectangle (left, bottom, right, top) outside which elements are culled; infinite for no culling.</summary>
    private Vector4 FindVisibleRect()
    {
        var root = canvas.RootCanvas;
        if (!canvas.IsClippedToScreen) return everywhere;
        var rect = root.RectTransform.Rect;
        if (root == canvas) return new Vector4(rect.Min, rect.Max.X, rect.Max.Y);
        var matrix = root.RectTransform.WorldMatrix * toCanvas;
        if (matrix.M12 != 0 || matrix.M21 != 0) return everywhere;
        var (a, b) = (Vector2.Transform(rect.Min, matrix), Vector2.Transform(rect.Max, matrix));
        return new Vector4(Vector2.Min(a, b), MathF.Max(a.X, b.X), MathF.Max(a.Y, b.Y));
    }

    /// <summary>Whether the pointer can hit the elements of a canvas group.</summary>
    /// <param name="isHittable">Whether the groups outside the canvas allow hits.</param>
    private bool AllowsHits(int group, bool isHittable)
    {
        for (; group > 0; group = groups[group].Parent)
        {
            if (!groups[group].Group!.BlocksRaycasts) return false;
            if (groups[group].Group!.IgnoreParentGroups) return true;
        }

        return isHittable;
    }

    // ---- Elements --------------------------------------------------------------------------------------------

    /// <summary>Updates the vertices of an element if it has changed. False if the whole mesh must be rebuilt: the element has another texture, or
    /// needs more vertices than were reserved for it.</summary>
    private bool UpdateElement(in Entry entry, int atlasGeneration)
    {
        var (drawn, rect, isText) = (entry.Drawn, entry.Rect, entry.IsText);
        float alpha = groups[entry.Group].Alpha;
        var clip = masks[entry.Mask].Clip;
        bool moved = drawn.TransformVersion != rect.Version || drawn.CanvasVersion != canvasVersion;
        if (!moved && !drawn.MeshChanged && !drawn.TintChanged && drawn.Alpha == alpha && drawn.Clip == clip
            && (!isText || (drawn.AtlasGeneration == atlasGeneration && drawn.SettleFrame == 0 && (canvas.IsPixelExact || IsFineEnough(drawn, FindWorldScale(entry)))))) return true;

        var matrix = rect.WorldMatrix * toCanvas;
        if (drawn.Size != rect.Rect.Size) drawn.MeshChanged = true;
        if (isText) UpdatePixelScale(entry, matrix);

        bool onlyMoves = !drawn.IsHidden && !drawn.TintChanged && drawn.Alpha == alpha && drawn.Clip == clip;
        drawn.TransformVersion = rect.Version;
        drawn.CanvasVersion = canvasVersion;
        drawn.Size = rect.Rect.Size;
        drawn.Alpha = alpha;
        drawn.Clip = clip;
        drawn.TintChanged = false;
        drawn.IsHidden = alpha <= 0 || entry.Graphic.Tint.A <= 0 || IsOutside(entry, matrix, clip);
        if (drawn.IsHidden)
        {
            if (!orderChanged && drawn.VertexCapacity > 0) Mesh.Hide(drawn);
            return true;
        }

        if (drawn.MeshChanged || (isText && drawn.AtlasGeneration != GlyphAtlas.Shared.Generation))
        {
            var texture = drawn.Texture;
            // Read first: the atlas may be repacked while this text requests its glyphs.
            drawn.AtlasGeneration = GlyphAtlas.Shared.Generation;
            drawn.Build(entry.Graphic);
            if (texture != drawn.Texture) return false;
            onlyMoves = false;
        }

        if (drawn.VertexCount > drawn.VertexCapacity || drawn.IndexCount > drawn.IndexCapacity) return false;
        if (orderChanged || drawn.VertexCapacity == 0) return true;
        if (onlyMoves) Mesh.Move(drawn, SnapToPixels(matrix, isText));
        else Mesh.Write(entry.Graphic, SnapToPixels(matrix, isText));
        return true;
    }

    private float FindWorldScale(in Entry entry) =>
        MathF.Min(canvas.ScreenScale.GetScale(entry.Rect.WorldMatrix), MaxGlyphSize / Math.Max(1, ((Label)entry.Graphic).FontSize));

    private static bool IsFineEnough(ElementMeshCache drawn, float scale) =>
        scale <= 0 || (drawn.HasMesh && scale < drawn.PixelScale * ScaleTolerance && scale * ScaleTolerance > drawn.PixelScale);

    private void UpdatePixelScale(in Entry entry, in Matrix4x4 matrix)
    {
        var drawn = entry.Drawn;
        float scale = canvas.IsPixelExact ? new Vector2(matrix.M11, matrix.M12).Length() * canvas.PixelsPerUnit : FindWorldScale(entry);
        if (scale <= 0 || MathF.Abs(scale - drawn.PixelScale) < drawn.PixelScale * 0.001f || (!canvas.IsPixelExact && IsFineEnough(drawn, scale)))
        {
            drawn.SettleFrame = 0;
            return;
        }

        if (!canvas.IsPixelExact) scale = CanvasScreenScale.Round(scale);
        float ratio = scale / drawn.PixelScale;
        bool isFar = !drawn.HasMesh || ratio is < 0.6f or > 1.4f;
        if (scale != drawn.LastScale) drawn.SettleFrame = Time.FrameCount + FramesToSettle;
        drawn.LastScale = scale;
        if (!isFar && Time.FrameCount < drawn.SettleFrame) return;
        drawn.PixelScale = scale;
        drawn.SettleFrame = 0;
        drawn.MeshChanged = true;
    }

    /// <summary>Returns the matrix for drawing an element: upright text is aligned to whole pixels, except on a canvas in the world.</summary>
    private Matrix4x4 SnapToPixels(Matrix4x4 matrix, bool isText)
    {
        if (!isText || !canvas.IsPixelExact || matrix.M12 != 0 || matrix.M21 != 0) return matrix;
        float scale = canvas.PixelsPerUnit;
        var offset = canvas.PixelOffset;
        matrix.M41 = (MathF.Round((matrix.M41 * scale) + offset.X) - offset.X) / scale;
        matrix.M42 = (MathF.Round((matrix.M42 * scale) + offset.Y) - offset.Y) / scale;
        return matrix;
    }

    /// <summary>Returns a generous estimate of an element's bounds before its mesh is built: text without line breaks may be very long.</summary>
    private static (Vector2 Min, Vector2 Max) EstimateBounds(in Entry entry)
    {
        var rect = entry.Rect.Rect;
        var around = entry.Graphic is Label { Wrap: false } ? new Vector2(MaxLineWidth, rect.Height) : rect.Size;
        return (rect.Min - around, rect.Max + around);
    }

    /// <summary>Whether an element is completely outside its clip rectangle, or scaled to zero width.</summary>
    private static bool IsOutside(in Entry entry, in Matrix4x4 matrix, Vector4 clip)
    {
        if (matrix.M11 == 0 && matrix.M12 == 0) return true;
        if (clip == everywhere) return false;
        var (min, max) = entry.Drawn is { HasMesh: true, MeshChanged: false } drawn ? drawn.Bounds : EstimateBounds(entry);
        var center = Vector2.Transform((min + max) / 2, matrix);
        var half = (max - min) / 2;
        var extent = new Vector2(
            (MathF.Abs(matrix.M11) * half.X) + (MathF.Abs(matrix.M21) * half.Y),
            (MathF.Abs(matrix.M12) * half.X) + (MathF.Abs(matrix.M22) * half.Y));
        return center.X + extent.X <= clip.X || center.Y + extent.Y <= clip.Y || center.X - extent.X >= clip.Z || center.Y - extent.Y >= clip.W;
    }

    // ---- The mesh --------------------------------------------------------------------------------------------

    private void Assemble()
    {
        Mesh.Begin();
        foreach (var entry in entries)
        {
            if (masks[entry.Mask].Mask.OrNull() is { StencilValue: not 0 } mask) Mesh.AddStencil(mask, masks[entry.Mask].Clip);
            Mesh.Add(entry.Graphic);
        }

        // Masks are added even if they contain only a model and no elements.
        foreach (var node in masks)
            if (node.Mask.OrNull() is { StencilValue: not 0 } mask) Mesh.AddStencil(mask, node.Clip);

        Mesh.EndAdding();
        foreach (var (graphic, rect, drawn, isText, _, _) in entries)
            if (drawn.VertexCapacity > 0) Mesh.Write(graphic, SnapToPixels(rect.WorldMatrix * toCanvas, isText));
    }

    private static bool IsInside(Vector4 clip, Vector2 point) => point.X >= clip.X && point.Y >= clip.Y && point.X < clip.Z && point.Y < clip.W;

    private static bool TryInvert(in Matrix4x4 matrix, Vector2 point, out Vector2 local)
    {
        float determinant = (matrix.M11 * matrix.M22) - (matrix.M12 * matrix.M21);
        var offset = point - new Vector2(matrix.M41, matrix.M42);
        local = new Vector2((offset.X * matrix.M22) - (offset.Y * matrix.M21), (offset.Y * matrix.M11) - (offset.X * matrix.M12)) / determinant;
        return determinant != 0;
    }
}
