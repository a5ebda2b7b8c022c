namespace Engine.Navigation.Building;

/// <summary>A voxel heightfield: the solid spans in each column of a tile, and whether their top is walkable.</summary>
internal sealed class VoxelHeightfield
{
    private const int None = -1;

    /// <summary>The vertical gap between two solid spans of a column up to which they are merged.</summary>
    private const float Seam = 0.02f;

    private struct Span
    {
        public float Bottom;
        public float Top;

        /// <summary>The height of the upper surface at the centre of the column.</summary>
        public float Floor;

        public bool Walkable;
        public int Next;
    }

    private static readonly Span nothing = new() { Bottom = float.MaxValue, Top = float.MinValue };

    private readonly float step;
    private readonly int[] first;
    private readonly List<Span> spans = [];
    private readonly Span[] filled;
    private readonly List<int> filledColumns = [];

    /// <summary>Creates an empty heightfield.</summary>
    /// <param name="corner">The lowest x and z coordinates of the field.</param>
    /// <param name="side">The number of columns along each axis.</param>
    /// <param name="step">The maximum height of a kerb: a lower one is walkable although its side is steep.</param>
    public VoxelHeightfield(Vector2 corner, float cell, int side, float step)
    {
        Corner = corner;
        Cell = cell;
        Side = side;
        this.step = step;
        first = new int[side * side];
        Array.Fill(first, None);
        filled = new Span[side * side];
        Array.Fill(filled, nothing);
    }

    public Vector2 Corner { get; }

    public float Cell { get; }

    public int Side { get; }

    /// <summary>Adds a triangle of an open surface: below it there may be free space.</summary>
    public void Add(Vector3 a, Vector3 b, Vector3 c, bool walkable) =>
        ClipToColumns(a, b, c, walkable, (column, piece) => Add(column, piece));

    /// <summary>Adds a triangle of a closed solid, whose inside <see cref="EndSolid"/> fills.</summary>
    public void AddToSolid(Vector3 a, Vector3 b, Vector3 c, bool walkable) =>
        ClipToColumns(a, b, c, walkable, (column, piece) =>
        {
            ref var fill = ref filled[column];
            if (fill.Bottom > fill.Top) filledColumns.Add(column);
            if (piece.Top > fill.Top + Seam || (piece.Walkable && piece.Top > fill.Top - step)) (fill.Walkable, fill.Floor) = (piece.Walkable, piece.Floor);
            fill.Bottom = MathF.Min(fill.Bottom, piece.Bottom);
            fill.Top = MathF.Max(fill.Top, piece.Top);
        });

    public void EndSolid()
    {
        foreach (int column in filledColumns)
        {
            Add(column, filled[column]);
            filled[column] = nothing;
        }

        filledColumns.Clear();
    }

    /// <summary>
    /// Appends the walkable floors of a column, from the lowest up, each with the height of its ceiling (<see cref="float.MaxValue"/> in the open).
    /// </summary>
    /// <param name="height">The minimum free space above a floor.</param>
    public void FindFloors(int column, float height, List<(float Floor, float Ceiling)> into)
    {
        for (int at = first[column]; at != None; at = spans[at].Next)
        {
            float ceiling = spans[at].Next == None ? float.MaxValue : spans[spans[at].Next].Bottom;
            if (spans[at].Walkable && ceiling - spans[at].Top >= height) into.Add((spans[at].Floor, ceiling));
        }
    }

    /// <summary>Adds a span to its column and merges it with all spans that it touches.</summary>
    private void Add(int column, Span piece)
    {
        int before = None;
        int at = first[column];
        while (at != None && spans[at].Bottom <= piece.Top + Seam)
        {
            var other = spans[at];
            if (other.Top < piece.Bottom - Seam) before = at;
            else piece = Merge(piece, other);
            at = other.Next;
        }

        piece.Next = at;
        spans.Add(piece);
        if (before == None) first[column] = spans.Count - 1;
        else spans[before] = spans[before] with { Next = spans.Count - 1 };
    }

    /// <summary>Merges two spans. The upper surface remains, and becomes walkable if a walkable one is at most a step below, as at a kerb.</summary>
    private Span Merge(in Span one, in Span other)
    {
        var (upper, lower) = one.Top >= other.Top ? (one, other) : (other, one);
        bool lends = !upper.Walkable && lower.Walkable && upper.Top - lower.Top <= step;
        return new Span
        {
            Bottom = MathF.Min(one.Bottom, other.Bottom),
            Top = upper.Top,
            Floor = lends ? upper.Top : upper.Floor,
            Walkable = upper.Walkable || lends,
        };
    }

    /// <summary>Clips a triangle to the columns, and passes each column's index and part to a callback.</summary>
    private void ClipToColumns(Vector3 a, Vector3 b, Vector3 c, bool walkable, Action<int, Span> tell)
    {
        Span<Vector3> whole = stackalloc Vector3[12], row = stackalloc Vector3[12], rest = stackalloc Vector3[12], piece = stackalloc Vector3[12];
        var corner = new Vector3(Corner.X, 0, Corner.Y);
        whole[0] = a - corner;
        whole[1] = b - corner;
        whole[2] = c - corner;
        int count = 3;
        var (lowest, highest) = Range(whole[..3], 2);
        for (int z = lowest; z <= highest && count > 2; z++)
        {
            int inRow = Split(whole[..count], 2, (z + 1) * Cell, row, rest, out count);
            rest[..count].CopyTo(whole);
            if (inRow < 3 || z < 0) continue;
            var (left, right) = Range(row[..inRow], 0);
            for (int x = left; x <= right && inRow > 2; x++)
            {
                int inCell = Split(row[..inRow], 0, (x + 1) * Cell, piece, rest, out inRow);
                rest[..inRow].CopyTo(row);
                if (inCell < 3 || x < 0) continue;
                var bounds = Bounds.Of(piece[..inCell]);
                var size = bounds.Size;

                // A floor that ends exactly at a column's border has no area in it, so it isn't walkable there.
                bool hasArea = size.X > 1e-3f && size.Z > 1e-3f;
                tell((z * Side) + x, new Span
                {
                    Bottom = bounds.Min.Y,
                    Top = bounds.Max.Y,
                    Floor = (bounds.Min.Y + bounds.Max.Y) / 2,
                    Walkable = walkable && hasArea,
                });
            }
        }
    }

    /// <summary>Returns the first and last cell that points reach along an axis. -1 stands for everything before the field.</summary>
    private (int First, int Last) Range(ReadOnlySpan<Vector3> points, int axis)
    {
        float low = float.MaxValue, high = float.MinValue;
        foreach (var point in points)
        {
            low = MathF.Min(low, point[axis]);
            high = MathF.Max(high, point[axis]);
        }

        return (Math.Max((int)MathF.Floor(low / Cell), -1), Math.Min((int)MathF.Floor(high / Cell), Side - 1));
    }

    /// <summary>
    /// Cuts a convex polygon at a coordinate of an axis into a near part below it and a far part. Returns the number of near vertices.
    /// </summary>
    private static int Split(ReadOnlySpan<Vector3> shape, int axis, float at, Span<Vector3> near, Span<Vector3> far, out int farCount)
    {
        int nearCount = 0;
        farCount = 0;
        var from = shape[^1];
        foreach (var to in shape)
        {
            if ((from[axis] < at) != (to[axis] < at))
            {
                var crossing = Vector3.Lerp(from, to, (at - from[axis]) / (to[axis] - from[axis]));
                near[nearCount++] = crossing;
                far[farCount++] = crossing;
            }

            if (to[axis] < at) near[nearCount++] = to;
            else far[farCount++] = to;
            from = to;
        }

        return nearCount;
    }
}
