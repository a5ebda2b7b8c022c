namespace Engine.Rendering;

/// <summary>A flat mirror: computes the matrices for a planar reflection, clipped at the mirror's surface.</summary>
public readonly record struct Mirror(Plane Surface)
{
    /// <summary>Creates a mirror from a point and the normal of its surface.</summary>
    /// <param name="point">A point on the surface.</param>
    /// <param name="normal">The direction that the surface faces.</param>
    public Mirror(Vector3 point, Vector3 normal)
        : this(new Plane(normal, -Vector3.Dot(normal, point)))
    {
    }

    /// <summary>The matrix that reflects world positions at the surface.</summary>
    public Matrix4x4 Matrix => Matrix4x4.CreateReflection(Surface);

    public Vector3 Opposite(Vector3 point) => Vector3.Transform(point, Matrix);

    /// <summary>Returns the view matrix for the reflection that a camera with the given view matrix sees.</summary>
    public Matrix4x4 ViewOf(in Matrix4x4 eye) => Matrix * eye;

    /// <summary>Returns a projection that clips at the surface, for a view matrix from <see cref="ViewOf"/>.</summary>
    public Matrix4x4 CutAtSurface(in Matrix4x4 view, in Matrix4x4 projection)
    {
        Matrix4x4.Invert(view, out var toWorld);
        return CutAt(Vector4.Transform(new Vector4(Surface.Normal, Surface.D), Matrix4x4.Transpose(toWorld)), projection);
    }

    /// <summary>Replaces the near plane of a projection (oblique near-plane clipping).</summary>
    /// <param name="plane">In camera space. Its positive side remains visible.</param>
    public static Matrix4x4 CutAt(Vector4 plane, in Matrix4x4 projection)
    {
        Matrix4x4.Invert(projection, out var fromClip);
        var corner = Vector4.Transform(new Vector4(MathF.Sign(plane.X), MathF.Sign(plane.Y), 1, 1), fromClip);
        var near = plane * (2 / Vector4.Dot(plane, corner));
        var cut = projection;
        cut.M13 = near.X - projection.M14;
        cut.M23 = near.Y - projection.M24;
        cut.M33 = near.Z - projection.M34;
        cut.M43 = near.W - projection.M44;
        return cut;
    }

    /// <summary>Sets the matrices and face culling of <paramref name="mirrored"/> to the reflection that <paramref name="eye"/> sees.</summary>
    public void Show(Camera eye, Camera mirrored)
    {
        mirrored.InvertsCulling = !eye.InvertsCulling;
        mirrored.ViewMatrix = ViewOf(eye.ViewMatrix);
        mirrored.ProjectionMatrix = CutAtSurface(mirrored.ViewMatrix, eye.ProjectionMatrix);
    }
}
