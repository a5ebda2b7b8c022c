namespace Engine.Rendering;

/// <summary>A flat mirror: where an eye stands in it, what that sees, and nothing of what lies behind the surface.</summary>
public readonly record struct Mirror(Plane Surface)
{
    /// <param name="point">A place on the surface.</param>
    /// <param name="normal">Where the surface looks.</param>
    public Mirror(Vector3 point, Vector3 normal)
        : this(new Plane(normal, -Vector3.Dot(normal, point)))
    {
    }

    /// <summary>Takes each place to the one opposite it.</summary>
    public Matrix4x4 Matrix => Matrix4x4.CreateReflection(Surface);

    public Vector3 Opposite(Vector3 point) => Vector3.Transform(point, Matrix);

    /// <summary>What an eye sees in the mirror, as a view of its own.</summary>
    public Matrix4x4 ViewOf(in Matrix4x4 eye) => Matrix * eye;

    /// <summary>Makes the surface the near side of what a view in the mirror shows.</summary>
    public Matrix4x4 CutAtSurface(in Matrix4x4 view, in Matrix4x4 projection)
    {
        Matrix4x4.Invert(view, out var toWorld);
        return CutAt(Vector4.Transform(new Vector4(Surface.Normal, Surface.D), Matrix4x4.Transpose(toWorld)), projection);
    }

    /// <summary>Makes a plane the near side of a projection (oblique near-plane clipping).</summary>
    /// <param name="plane">As the camera sees it: what lies on its positive side stays.</param>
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

    /// <summary>Has a camera show what another one sees in the mirror.</summary>
    public void Show(Camera eye, Camera mirrored)
    {
        mirrored.InvertsCulling = !eye.InvertsCulling;
        mirrored.ViewMatrix = ViewOf(eye.ViewMatrix);
        mirrored.ProjectionMatrix = CutAtSurface(mirrored.ViewMatrix, eye.ProjectionMatrix);
    }
}
