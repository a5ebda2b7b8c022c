using System.Runtime.Intrinsics;

namespace Engine.Rendering;

/// <summary>A view frustum as planes that face inwards, for frustum culling.</summary>
internal readonly struct Frustum
{
    public const int PlaneCount = 6;

    /// <summary>The components of the six planes in SIMD layout, to test a sphere against all at once. The last two lanes accept all.</summary>
    private readonly Vector256<float> x, y, z, w;

    public Frustum(in Matrix4x4 viewProjection)
    {
        var clip = Matrix4x4.Transpose(viewProjection);
        ReadOnlySpan<Vector4> planes = [clip.W + clip.X, clip.W - clip.X, clip.W + clip.Y, clip.W - clip.Y, clip.W + clip.Z, clip.W - clip.Z];
        for (int i = 0; i < PlaneCount; i++)
        {
            var plane = planes[i] / MathF.Max(planes[i].AsVector3().Length(), 1e-20f);
            (x, y, z, w) = (x.WithElement(i, plane.X), y.WithElement(i, plane.Y), z.WithElement(i, plane.Z), w.WithElement(i, plane.W));
        }
    }

    private Frustum(Vector256<float> x, Vector256<float> y, Vector256<float> z, Vector256<float> w) => (this.x, this.y, this.z, this.w) = (x, y, z, w);

    public Vector4 this[int index] => new(x[index], y[index], z[index], w[index]);

    /// <summary>Returns the frustum without its near plane. For a shadow cascade, it then includes all casters towards the light.</summary>
    public Frustum WithoutNear() => new(x.WithElement(4, 0), y.WithElement(4, 0), z.WithElement(4, 0), w.WithElement(4, 1));

    public bool Touches(Vector3 center, float radius) =>
        !Vector256.LessThanAny((x * center.X) + (y * center.Y) + (z * center.Z) + w, Vector256.Create(-radius));

    /// <summary>Whether a sphere may touch the frustum anywhere along a straight movement. Can be true for one that misses it.</summary>
    public bool Touches(Vector3 center, float radius, Vector3 movement)
    {
        var begin = (x * center.X) + (y * center.Y) + (z * center.Z) + w;
        var end = begin + (x * movement.X) + (y * movement.Y) + (z * movement.Z);
        return !Vector256.LessThanAny(Vector256.Max(begin, end), Vector256.Create(-radius));
    }
}
