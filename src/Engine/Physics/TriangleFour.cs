using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Engine.Physics;

/// <summary>Up to four triangles of a mesh, stored for a single SIMD test.</summary>
internal readonly struct TriangleFour
{
    private readonly Points a, b, c;
    private readonly int count;

    /// <summary>Stores one to four triangles of a mesh for a single SIMD test.</summary>
    /// <param name="corners">Three vertex indices per triangle. The last triangle also fills the unused lanes.</param>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public TriangleFour(ReadOnlySpan<Vector3> vertices, ReadOnlySpan<int> corners)
    {
        Debug.Assert(corners.Length is 3 or 6 or 9 or 12, "A leaf has one to four triangles.");
        count = corners.Length / 3;
        int last = corners.Length - 3, second = Math.Min(3, last), third = Math.Min(6, last);
        a = new Points(vertices[corners[0]], vertices[corners[second]], vertices[corners[third]], vertices[corners[last]]);
        b = new Points(vertices[corners[1]], vertices[corners[second + 1]], vertices[corners[third + 1]], vertices[corners[last + 1]]);
        c = new Points(vertices[corners[2]], vertices[corners[second + 2]], vertices[corners[third + 2]], vertices[corners[last + 2]]);
    }

    public BvhNode4 Boxes
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get => new()
        {
            MinX = Vector128.MinNative(a.X, Vector128.MinNative(b.X, c.X)),
            MinY = Vector128.MinNative(a.Y, Vector128.MinNative(b.Y, c.Y)),
            MinZ = Vector128.MinNative(a.Z, Vector128.MinNative(b.Z, c.Z)),
            MaxX = Vector128.MaxNative(a.X, Vector128.MaxNative(b.X, c.X)),
            MaxY = Vector128.MaxNative(a.Y, Vector128.MaxNative(b.Y, c.Y)),
            MaxZ = Vector128.MaxNative(a.Z, Vector128.MaxNative(b.Z, c.Z)),
            Used = count,
        };
    }

    /// <summary>Tests all triangles at once. Returns a bit for each one whose front the ray hits within a distance.</summary>
    /// <param name="distances">The distance to each triangle that is hit.</param>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public uint Meet(in Sweep ray, float within, out Vector128<float> distances)
    {
        var toB = b - a;
        var toC = c - a;
        var direction = new Points(ray.Direction);
        var origin = new Points(ray.Origin) - a;

        // The normal isn't normalized: its length is twice the triangle's area, and scales all that is measured along it.
        var normal = Points.Cross(toB, toC);
        var square = Points.Dot(normal, normal);
        var size = Vector128.Sqrt(square);
        var nearing = -Points.Dot(direction, normal);
        distances = Points.Dot(origin, normal) / nearing;

        // Barycentric coordinates of the hit point, scaled. The three add up to the whole triangle.
        var place = origin + (direction * distances);
        var insideB = Points.Dot(Points.Cross(toB, place), normal);
        var insideC = Points.Dot(Points.Cross(place, toC), normal);
        var insideA = square - insideB - insideC;
        var seam = size * Vector128.Create(-PlaneGeometry.Seam);

        return (Vector128.GreaterThan(nearing, size * Vector128.Create(Sweep.Parallel))
            & Vector128.GreaterThan(distances, Vector128<float>.Zero)
            & Vector128.LessThan(distances, Vector128.Create(within))
            & Vector128.GreaterThanOrEqual(insideB, seam * toB.ManhattanLength)
            & Vector128.GreaterThanOrEqual(insideC, seam * toC.ManhattanLength)
            & Vector128.GreaterThanOrEqual(insideA, seam * (c - b).ManhattanLength)).ExtractMostSignificantBits();
    }

    /// <summary>Four vectors in SIMD layout, one register per axis.</summary>
    private readonly struct Points(Vector128<float> x, Vector128<float> y, Vector128<float> z)
    {
        public readonly Vector128<float> X = x, Y = y, Z = z;

        public Points(Vector3 all) : this(Vector128.Create(all.X), Vector128.Create(all.Y), Vector128.Create(all.Z))
        {
        }

        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        public Points(in Vector3 first, in Vector3 second, in Vector3 third, in Vector3 fourth) : this(
            Vector128.Create(first.X, second.X, third.X, fourth.X),
            Vector128.Create(first.Y, second.Y, third.Y, fourth.Y),
            Vector128.Create(first.Z, second.Z, third.Z, fourth.Z))
        {
        }

        /// <summary>For each vector, the sum of its absolute coordinates.</summary>
        public Vector128<float> ManhattanLength => Vector128.Abs(X) + Vector128.Abs(Y) + Vector128.Abs(Z);

        public static Points operator +(in Points one, in Points other) => new(one.X + other.X, one.Y + other.Y, one.Z + other.Z);

        public static Points operator -(in Points one, in Points other) => new(one.X - other.X, one.Y - other.Y, one.Z - other.Z);

        public static Points operator *(in Points one, Vector128<float> factor) => new(one.X * factor, one.Y * factor, one.Z * factor);

        public static Vector128<float> Dot(in Points one, in Points other) => (one.X * other.X) + (one.Y * other.Y) + (one.Z * other.Z);

        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        public static Points Cross(in Points one, in Points other) => new(
            (one.Y * other.Z) - (one.Z * other.Y),
            (one.Z * other.X) - (one.X * other.Z),
            (one.X * other.Y) - (one.Y * other.X));
    }
}
