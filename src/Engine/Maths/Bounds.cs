namespace Engine.Maths;

/// <summary>An axis-aligned bounding box (AABB), by its minimum and maximum.</summary>
[Exposed]
public record struct Bounds(Vector3 Min, Vector3 Max)
{
    /// <summary>Contains nothing; including a point gives the bounds of that point.</summary>
    public static readonly Bounds Empty = new(new Vector3(float.PositiveInfinity), new Vector3(float.NegativeInfinity));

    public readonly Vector3 Center => (Min + Max) / 2;

    public readonly Vector3 Size => Max - Min;

    public readonly Vector3 Extents => (Max - Min) / 2;

    public readonly bool IsEmpty => Min.X > Max.X;

    public static Bounds FromCenter(Vector3 center, Vector3 size) => new(center - (size / 2), center + (size / 2));

    public static Bounds Of(ReadOnlySpan<Vector3> points)
    {
        var bounds = Empty;
        foreach (var point in points) bounds = bounds.Include(point);
        return bounds;
    }

    public readonly Bounds Include(Vector3 point) => new(Vector3.Min(Min, point), Vector3.Max(Max, point));

    public readonly Bounds Include(Bounds other) => new(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));

    public readonly bool Contains(Vector3 point) => Vector3.Clamp(point, Min, Max) == point;

    public readonly bool Overlaps(Bounds other) =>
        Min.X <= other.Max.X && Max.X >= other.Min.X && Min.Y <= other.Max.Y && Max.Y >= other.Min.Y
        && Min.Z <= other.Max.Z && Max.Z >= other.Min.Z;

    /// <summary>Returns the axis-aligned bounds of this box after a transformation.</summary>
    public readonly Bounds Transform(in Matrix4x4 matrix)
    {
        if (IsEmpty) return this;
        var center = Vector3.Transform(Center, matrix);
        var extents = Extents;
        var reach = (Vector3.Abs(new Vector3(matrix.M11, matrix.M12, matrix.M13)) * extents.X)
            + (Vector3.Abs(new Vector3(matrix.M21, matrix.M22, matrix.M23)) * extents.Y)
            + (Vector3.Abs(new Vector3(matrix.M31, matrix.M32, matrix.M33)) * extents.Z);
        return new Bounds(center - reach, center + reach);
    }

    /// <summary>Whether a ray hits the box.</summary>
    /// <param name="distance">The distance to the hit, in lengths of the ray's direction; 0 if the ray starts inside.</param>
    public readonly bool Intersects(in Ray ray, out float distance)
    {
        var inverse = Vector3.One / ray.Direction;
        var near = (Min - ray.Origin) * inverse;
        var far = (Max - ray.Origin) * inverse;
        var first = Vector3.Min(near, far);
        var last = Vector3.Max(near, far);
        distance = MathF.Max(0, MathF.Max(first.X, MathF.Max(first.Y, first.Z)));
        return distance <= MathF.Min(last.X, MathF.Min(last.Y, last.Z));
    }
}
