using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Engine.Physics;

/// <summary>One triangle of a collision mesh, with its index there.</summary>
internal readonly record struct Triangle(int Index, Vector3 A, Vector3 B, Vector3 C) : ISupportMappable
{
    private Vector3 Back { get; init; }

    public Bounds Bounds => new(Vector3.Min(A, Vector3.Min(B, C)), Vector3.Max(A, Vector3.Max(B, C)));

    public Vector3 Normal => Mathx.NormalizeOrZero(Vector3.Cross(B - A, C - A));

    public Triangle ToWorld(in Placement placement) =>
        new(Index, placement.ToWorld(A), placement.ToWorld(B), placement.ToWorld(C));

    public Triangle MovedBy(Vector3 offset) => new(Index, A + offset, B + offset, C + offset);

    public bool Overlaps(in Solid solid)
    {
        // Relative to the solid, where floats are precise.
        var near = MovedBy(-solid.Center);
        return NarrowPhase.Overlap(near, solid, JQuaternion.Identity, JVector.Zero);
    }

    /// <summary>Extends the triangle backwards to a prism, so that it still touches a body that has sunk in during a step.</summary>
    public Triangle Thicken(float depth) => this with { Back = Normal * -depth };

    public void SupportMap(in JVector direction, out JVector result)
    {
        var way = new Vector3(direction.X, direction.Y, direction.Z);
        float a = Vector3.Dot(A, way), b = Vector3.Dot(B, way), c = Vector3.Dot(C, way);
        var corner = a >= b && a >= c ? A : b >= c ? B : C;
        if (Vector3.Dot(Back, way) > 0) corner += Back;
        result = new JVector(corner.X, corner.Y, corner.Z);
    }

    public void GetCenter(out JVector point)
    {
        var center = ((A + B + C) / 3) + (Back / 2);
        point = new JVector(center.X, center.Y, center.Z);
    }
}
