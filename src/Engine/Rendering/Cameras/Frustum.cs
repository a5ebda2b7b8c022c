namespace Engine.Rendering;

/// <summary>What lies inside a view, as planes that look inwards (for frustum culling).</summary>
internal readonly struct Frustum
{
    public const int PlaneCount = 6;

    private readonly Planes planes;

    [System.Runtime.CompilerServices.InlineArray(PlaneCount)]
    private struct Planes
    {
        private Vector4 first;
    }

    public Frustum(in Matrix4x4 viewProjection)
    {
        var clip = Matrix4x4.Transpose(viewProjection);
        var (x, y, z, w) = (clip.X, clip.Y, clip.Z, clip.W);
        planes[0] = Normalize(w + x);
        planes[1] = Normalize(w - x);
        planes[2] = Normalize(w + y);
        planes[3] = Normalize(w - y);
        planes[4] = Normalize(w + z);
        planes[5] = Normalize(w - z);
    }

    private Frustum(in Planes planes) => this.planes = planes;

    public Vector4 this[int index] => planes[index];

    /// <summary>The same view, reaching back without end: for what throws shadows into it.</summary>
    public Frustum WithoutNear()
    {
        var open = planes;
        open[4] = new Vector4(0, 0, 0, 1);
        return new Frustum(open);
    }

    public bool Touches(Vector3 center, float radius)
    {
        for (int i = 0; i < PlaneCount; i++)
            if (Vector4.Dot(planes[i], new Vector4(center, 1)) < -radius) return false;
        return true;
    }

    private static Vector4 Normalize(Vector4 plane) => plane / MathF.Max(plane.AsVector3().Length(), 1e-20f);
}
