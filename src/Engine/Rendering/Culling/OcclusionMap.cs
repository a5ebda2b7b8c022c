namespace Engine.Rendering;

/// <summary>A low-resolution depth buffer of large occluders, drawn on the CPU, for occlusion culling.</summary>
/// <remarks>
/// A cell stores 1 / the distance along the view, 0 for empty. That value is linear across a surface in screen space, so rows are filled
/// incrementally. Cells are sampled at their centre, so a tested box has to be hidden with a margin of one cell on each side.
/// </remarks>
internal sealed class OcclusionMap
{
    private const int Width = 256, Height = 128;

    private readonly float[] cells = new float[Width * Height];
    private Vector3[] corners = [];
    private Matrix4x4 viewProjection;
    private float begin, end;

    /// <summary>Clears the map for a new view.</summary>
    /// <param name="from">The minimum distance of occluders.</param>
    /// <param name="to">The maximum distance of occluders.</param>
    public void Begin(in Matrix4x4 viewProjection, float from, float to)
    {
        Array.Clear(cells);
        (this.viewProjection, begin, end) = (viewProjection, from, to);
    }

    // ---- Drawing ---------------------------------------------------------------------------------------------

    /// <summary>Draws the mesh of an occluder.</summary>
    /// <param name="isOpen">Whether the mesh is a surface without volume, such as the terrain. Then only its front faces occlude.</param>
    public void Draw(ReadOnlySpan<Vector3> vertices, ReadOnlySpan<int> indices, in Matrix4x4 toWorld, bool isOpen)
    {
        if (corners.Length < vertices.Length) corners = new Vector3[vertices.Length];
        var matrix = toWorld * viewProjection;
        for (int i = 0; i < vertices.Length; i++) corners[i] = ToCells(Vector4.Transform(vertices[i], matrix));
        int front = isOpen ? -MathF.Sign(matrix.GetDeterminant()) : 0;
        for (int i = 0; i + 2 < indices.Length; i += 3)
        {
            var (a, b, c) = (corners[indices[i]], corners[indices[i + 1]], corners[indices[i + 2]]);
            if (a.Z * b.Z * c.Z > 0) Fill(a, b, c, front);
            else if (a.Z + b.Z + c.Z > 0) FillBeyond(Vector4.Transform(vertices[indices[i]], matrix), Vector4.Transform(vertices[indices[i + 1]], matrix), Vector4.Transform(vertices[indices[i + 2]], matrix), front);
        }
    }

    /// <summary>Draws the part of a triangle that lies beyond the minimum distance.</summary>
    /// <param name="front">The sign of the area of front faces; 0 when both sides occlude.</param>
    private void FillBeyond(Vector4 a, Vector4 b, Vector4 c, int front)
    {
        float from = begin * 1.001f;
        Span<Vector3> kept = stackalloc Vector3[4];
        int count = 0;
        var last = c;
        foreach (var next in (ReadOnlySpan<Vector4>)[a, b, c])
        {
            if (last.W > from != next.W > from) kept[count++] = ToCells(Vector4.Lerp(last, next, (from - last.W) / (next.W - last.W)) with { W = from });
            if (next.W > from) kept[count++] = ToCells(next);
            last = next;
        }

        for (int i = 2; i < count; i++) Fill(kept[0], kept[i - 1], kept[i], front);
    }

    /// <summary>Converts a position in clip space to column, row and 1 / the distance; to 0 if it is too near or too far for occluders.</summary>
    private Vector3 ToCells(Vector4 clip)
    {
        if (clip.W <= begin || clip.W > end) return default;
        float near = 1 / clip.W;
        return new Vector3(((clip.X * near * 0.5f) + 0.5f) * Width, ((clip.Y * near * 0.5f) + 0.5f) * Height, near);
    }

    /// <summary>Draws a triangle. The vertices contain the column, the row and 1 / the distance.</summary>
    /// <param name="front">The sign of the area of front faces; 0 when both sides occlude.</param>
    private void Fill(Vector3 a, Vector3 b, Vector3 c, int front)
    {
        if (a.Z * b.Z * c.Z == 0) return;
        int first = Math.Max(0, (int)MathF.Ceiling(MathF.Min(a.Y, MathF.Min(b.Y, c.Y)) - 0.5f));
        int last = Math.Min(Height - 1, (int)MathF.Ceiling(MathF.Max(a.Y, MathF.Max(b.Y, c.Y)) - 0.5f) - 1);
        var (ab, ac) = (b - a, c - a);
        float area = (ab.X * ac.Y) - (ab.Y * ac.X);
        if (first > last || MathF.Abs(area) < 1e-6f || area * front < 0) return;

        // Uses the farthest distance of the surface within each cell.
        float across = ((ab.Z * ac.Y) - (ac.Z * ab.Y)) / area, up = ((ac.Z * ab.X) - (ab.Z * ac.X)) / area;
        float start = a.Z - (0.5f * (MathF.Abs(across) + MathF.Abs(up)));
        for (int row = first; row <= last; row++)
        {
            float y = row + 0.5f, left = float.MaxValue, right = float.MinValue;
            IncludeCrossing(a, b, y, ref left, ref right);
            IncludeCrossing(b, c, y, ref left, ref right);
            IncludeCrossing(c, a, y, ref left, ref right);
            int from = Math.Max(0, (int)MathF.Ceiling(left - 0.5f)), to = Math.Min(Width, (int)MathF.Ceiling(right - 0.5f));
            float near = start + (across * (from + 0.5f - a.X)) + (up * (y - a.Y));
            if (from < to) WriteNearer(cells.AsSpan(row * Width, Width)[from..to], near, across);
        }
    }

    /// <summary>Writes one row of a surface, wherever it is nearer than the current content.</summary>
    /// <param name="near">1 / the distance at the first cell.</param>
    /// <param name="step">The change of the value from cell to cell.</param>
    private static void WriteNearer(Span<float> line, float near, float step)
    {
        int x = 0;
        if (line.Length >= Vector<float>.Count)
        {
            var next = Vector.CreateSequence(near, step);
            var wide = new Vector<float>(step * Vector<float>.Count);
            for (; x <= line.Length - Vector<float>.Count; x += Vector<float>.Count, next += wide) Vector.Max(new Vector<float>(line[x..]), next).CopyTo(line[x..]);
        }

        for (; x < line.Length; x++) line[x] = MathF.Max(line[x], near + (step * x));
    }

    /// <summary>Extends the range of columns that a triangle covers in a row by one of its edges.</summary>
    /// <param name="y">The centre of the row.</param>
    private static void IncludeCrossing(Vector3 from, Vector3 to, float y, ref float left, ref float right)
    {
        if ((from.Y <= y) == (to.Y <= y)) return;
        float x = from.X + ((y - from.Y) * (to.X - from.X) / (to.Y - from.Y));
        left = MathF.Min(left, x);
        right = MathF.Max(right, x);
    }

    // ---- Queries ---------------------------------------------------------------------------------------------

    /// <summary>Whether a bounding box in world space is completely hidden behind the occluders.</summary>
    public bool Hides(Vector3 center, Vector3 extents)
    {
        var (low, high, nearest) = (new Vector2(float.MaxValue), new Vector2(float.MinValue), 0f);
        var middle = Vector4.Transform(center, viewProjection);
        var (x, y, z) = (viewProjection.X * extents.X, viewProjection.Y * extents.Y, viewProjection.Z * extents.Z);
        for (int corner = 0; corner < 8; corner++)
        {
            var at = ToCells(middle + ((corner & 1) == 0 ? x : -x) + ((corner & 2) == 0 ? y : -y) + ((corner & 4) == 0 ? z : -z));
            if (at.Z == 0) return false;
            low = Vector2.Min(low, new Vector2(at.X, at.Y));
            high = Vector2.Max(high, new Vector2(at.X, at.Y));
            nearest = MathF.Max(nearest, at.Z);
        }

        var (size, one) = (new Vector2(Width, Height), Vector2.One);
        low = Vector2.Clamp(low - one, Vector2.Zero, size);
        high = Vector2.Clamp(high + (2 * one), low, size);
        for (int row = (int)low.Y; row < (int)high.Y; row++)
            if (!IsNearer(cells.AsSpan(row * Width, Width)[(int)low.X..(int)high.X], nearest)) return false;
        return true;
    }

    private static bool IsNearer(ReadOnlySpan<float> line, float than)
    {
        int x = 0;
        for (; x <= line.Length - Vector<float>.Count; x += Vector<float>.Count)
            if (Vector.LessThanOrEqualAny(new Vector<float>(line[x..]), new Vector<float>(than))) return false;
        for (; x < line.Length; x++)
            if (line[x] <= than) return false;
        return true;
    }

    /// <summary>
    /// Returns the height in the image, from 0 (bottom) to 1, above which the sky may be visible. Call it before invisible occluders are drawn.
    /// </summary>
    public float FindSkyline()
    {
        const int Spare = 2;
        int row = Height - 1;
        while (row >= 0 && cells.AsSpan(row * Width, Width).Contains(0f)) row--;
        return row == Height - 1 ? 1 : MathF.Max(0, row + 1 - Spare) / Height;
    }

    /// <summary>Returns the part of the image, from 0 to 1, in which a level surface, such as water, may be visible; empty for none.</summary>
    public Rect FindLevel(Vector3 center, Vector3 extents)
    {
        // Maps the screen back to the plane: world x and z, both divided by the distance, and 1 / the distance. All are linear in screen space.
        var (x, y, z, w) = (viewProjection.X, viewProjection.Y, viewProjection.Z, viewProjection.W);
        var middle = (y * center.Y) + w;
        var toPicture = new Matrix4x4(x.X, x.Y, x.W, 0, z.X, z.Y, z.W, 0, middle.X, middle.Y, middle.W, 0, 0, 0, 0, 1);
        if (!Matrix4x4.Invert(toPicture, out var back)) return new Rect(0, 0, 1, 1);

        var (low, high) = (new Vector2(Width, Height), Vector2.Zero);
        for (int row = 0; row < Height; row++)
        {
            for (int column = 0; column < Width; column++)
            {
                var at = (back.X * (((2 * column) + 1f) / Width - 1)) + (back.Y * (((2 * row) + 1f) / Height - 1)) + back.Z;
                if (at.Z <= cells[(row * Width) + column] || MathF.Abs(at.X - (center.X * at.Z)) > extents.X * at.Z || MathF.Abs(at.Y - (center.Z * at.Z)) > extents.Z * at.Z) continue;
                low = Vector2.Min(low, new Vector2(column, row));
                high = Vector2.Max(high, new Vector2(column + 1, row + 1));
            }
        }

        var size = new Vector2(Width, Height);
        return high.X <= low.X ? default : Rect.FromMinMax(low / size, high / size);
    }
}
