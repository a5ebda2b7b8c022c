using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Engine.Physics;

internal enum SolidKind
{
    Sphere,
    Capsule,
    Box,
}

/// <summary>A sphere, capsule or box in world space: a centre, half axes and a radius.</summary>
internal readonly struct Solid : ISupportMappable
{
    public readonly SolidKind Kind;
    public readonly Vector3 Center;
    public readonly Vector3 X;
    public readonly Vector3 Y;
    public readonly Vector3 Z;
    public readonly float Radius;

    private Solid(SolidKind kind, Vector3 center, Vector3 x, Vector3 y, Vector3 z, float radius)
    {
        Kind = kind;
        Center = center;
        X = x;
        Y = y;
        Z = z;
        Radius = radius;
    }

    public static Solid Sphere(Vector3 center, float radius) =>
        new(SolidKind.Sphere, center, default, default, default, radius);

    /// <summary>Returns a capsule in world space.</summary>
    /// <param name="half">The vector from the centre of the capsule to the centre of one round end.</param>
    public static Solid Capsule(Vector3 center, Vector3 half, float radius) =>
        new(SolidKind.Capsule, center, default, half, default, radius);

    public static Solid Box(Vector3 center, Quaternion rotation, Vector3 half) => new(
        SolidKind.Box,
        center,
        Vector3.Transform(new Vector3(half.X, 0, 0), rotation),
        Vector3.Transform(new Vector3(0, half.Y, 0), rotation),
        Vector3.Transform(new Vector3(0, 0, half.Z), rotation),
        0);

    public Bounds Bounds
    {
        get
        {
            var half = Vector3.Abs(X) + Vector3.Abs(Y) + Vector3.Abs(Z) + new Vector3(Radius);
            return new Bounds(Center - half, Center + half);
        }
    }

    public float Volume => Kind == SolidKind.Box
        ? 8 * X.Length() * Y.Length() * Z.Length()
        : MathF.PI * Radius * Radius * ((2 * Y.Length()) + (4f / 3 * Radius));

    /// <summary>Whether two shapes overlap. If they only touch, rounding decides.</summary>
    public bool Overlaps(in Solid other)
    {
        // Relative to the first centre, where floats are precise.
        var offset = new JVector(other.Center.X - Center.X, other.Center.Y - Center.Y, other.Center.Z - Center.Z);
        return NarrowPhase.Overlap(this, other, JQuaternion.Identity, offset);
    }

    /// <summary>Returns the outermost point of the shape in a direction, relative to its centre.</summary>
    public void SupportMap(in JVector direction, out JVector result)
    {
        var way = new Vector3(direction.X, direction.Y, direction.Z);
        var point = Towards(X, way) + Towards(Y, way) + Towards(Z, way);
        if (Radius > 0) point += Mathx.NormalizeOrZero(way) * Radius;
        result = new JVector(point.X, point.Y, point.Z);
    }

    public void GetCenter(out JVector point) => point = JVector.Zero;

    private static Vector3 Towards(Vector3 half, Vector3 direction) => Vector3.Dot(half, direction) < 0 ? -half : half;
}
