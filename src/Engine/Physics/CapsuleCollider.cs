namespace Engine.Physics;

/// <summary>A capsule collider: a cylinder with round ends.</summary>
public sealed class CapsuleCollider : Collider
{
    [Stored] public Vector3 Center { get; set => Reshape(ref field, value); }

    [Stored] public float Radius { get; set => Reshape(ref field, value); } = 0.5f;

    /// <summary>The total height, round ends included.</summary>
    [Stored] public float Height { get; set => Reshape(ref field, value); } = 2;

    /// <summary>The object's axis along which the capsule lies.</summary>
    [Stored] public CapsuleAxis Axis { get; set => Reshape(ref field, value); } = CapsuleAxis.Y;

    private protected override Bounds UpdateShape()
    {
        Solid = Capsules.Place(Transform, Center, Radius, Height, Axis);
        return Solid.Bounds;
    }
}

/// <summary>An axis of an object, along which a capsule can lie.</summary>
public enum CapsuleAxis
{
    X,
    Y,
    Z,
}

/// <summary>Computes the capsules of capsule colliders and character controllers.</summary>
internal static class Capsules
{
    /// <summary>Converts a capsule from an object's local space to world space. A capsule that is wider than high becomes a sphere.</summary>
    public static Solid Place(Transform transform, Vector3 center, float radius, float height, CapsuleAxis axis)
    {
        int along = (int)axis;
        var scale = Vector3.Abs(transform.WorldScale);
        radius *= MathF.Max(scale[(along + 1) % 3], scale[(along + 2) % 3]);
        var half = Vector3.Zero;
        half[along] = MathF.Max(0, (height * scale[along] / 2) - radius);
        return Solid.Capsule(transform.TransformPoint(center), transform.TransformDirection(half), radius);
    }
}
