namespace Engine.Physics;

/// <summary>A sphere collider. An uneven scale keeps it a sphere: its largest axis counts.</summary>
public sealed class SphereCollider : Collider
{
    [Stored] public Vector3 Center { get; set => Reshape(ref field, value); }

    [Stored] public float Radius { get; set => Reshape(ref field, value); } = 0.5f;

    private protected override Bounds UpdateShape()
    {
        var scale = Vector3.Abs(Transform.WorldScale);
        Solid = Solid.Sphere(Transform.TransformPoint(Center), Radius * MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z)));
        return Solid.Bounds;
    }
}
