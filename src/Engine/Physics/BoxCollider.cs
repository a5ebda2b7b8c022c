/*
 * Derives a world-space solid and its bounds from a stored local center and size.
 */
namespace Engine.Physics;

/// <summary>A box collider. The box rotates with its object.</summary>
public sealed class BoxCollider : Collider
{
    [Stored] public Vector3 Center { get; set => Reshape(ref field, value); }

    [Stored] public Vector3 Size { get; set => Reshape(ref field, value); } = Vector3.One;

    private protected override Bounds UpdateShape()
    {
        // Abs keeps mirrored scales from giving negative extents: size 2 at scale -3 gives 3.
        var half = Vector3.Abs(Size * Transform.WorldScale) / 2;
        Solid = Solid.Box(Transform.TransformPoint(Center), Transform.Rotation, half);
        return Solid.Bounds;
    }
}
