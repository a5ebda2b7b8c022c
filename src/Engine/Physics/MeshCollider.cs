namespace Engine.Physics;

/// <summary>A collider made of triangles: ground, buildings, anything that doesn't fit a simple shape.</summary>
/// <remarks>Rigid bodies collide with it, but it can't be the shape of a simulated body.</remarks>
public sealed class MeshCollider : Collider
{
    [ThreadStatic] private static List<Triangle>? found;

    private CollisionMesh? fitted;
    private Vector3 fittedTo;
    private Placement placement;

    [Stored]
    public CollisionMesh? Mesh
    {
        get;
        set
        {
            field = value;
            fitted = null;
            MarkStale();
        }
    }

    /// <summary>The mesh that is tested: <see cref="Mesh"/>, or a scaled copy if the object's scale is uneven or negative.</summary>
    internal CollisionMesh? ScaledMesh => fitted;

    /// <summary>Transforms <see cref="ScaledMesh"/> to world space.</summary>
    internal Matrix4x4 ScaledMeshMatrix => placement.Matrix;

    /// <summary>Builds the collision mesh at run time. For geometry known in advance, let the packer (tools/Packer) build it.</summary>
    public void SetTriangles(ReadOnlySpan<Vector3> vertices, ReadOnlySpan<int> indices, ReadOnlySpan<Vector2> textureCoordinates = default) =>
        Mesh = new CollisionMesh(vertices, indices, textureCoordinates) { Name = Name };

    internal Vector2 GetTextureCoordinate(int triangle, Vector3 point) =>
        fitted ? fitted.GetTextureCoordinate(triangle, placement.ToLocal(point)) : Vector2.Zero;

    internal override void Meet(in Sweep sweep, ref Impact nearest)
    {
        if (!fitted) return;
        float before = nearest.Distance / placement.Scale;
        var local = new Impact(before, default, default);
        fitted.Meet(sweep.Into(placement), ref local);
        if (local.Distance >= before) return;
        nearest = new Impact(local.Distance * placement.Scale, placement.ToWorld(local.Point), placement.TurnToWorld(local.Normal))
        {
            Triangle = local.Triangle,
        };
    }

    internal override bool Overlaps(in Solid solid)
    {
        found ??= [];
        found.Clear();
        Find(solid.Bounds, found);
        foreach (var triangle in found)
            if (triangle.Overlaps(solid)) return true;
        return false;
    }

    /// <summary>Appends the triangles near a box. Box and triangles are in world space.</summary>
    internal void Find(in Bounds bounds, List<Triangle> into)
    {
        if (!fitted) return;
        int start = into.Count;
        fitted.Find(bounds.Transform(placement.Inverse), into);
        for (int i = start; i < into.Count; i++) into[i] = into[i].ToWorld(placement);
    }

    private protected override Bounds UpdateShape()
    {
        // A triangle tree can be rotated and scaled evenly as a whole. For an uneven scale it has to be rebuilt.
        var scale = Transform.WorldScale;
        bool even = scale.X > 0 && MathF.Abs(scale.X - scale.Y) + MathF.Abs(scale.X - scale.Z) < 1e-4f * scale.X;
        var stretch = even ? Vector3.One : scale;
        if (!fitted || stretch != fittedTo) fitted = even ? Mesh : Mesh.OrNull()?.CopyScaled(scale);
        fittedTo = stretch;
        placement = new Placement(Transform.Position, Transform.Rotation, even ? scale.X : 1);

        if (!fitted) return new Bounds(placement.Position, placement.Position);
        return fitted.Bounds.Transform(placement.Matrix);
    }
}
