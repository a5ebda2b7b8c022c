/*
 * Answers whether a ray is blocked, without telling where or by which triangle. The constructor
 * has the triangles sorted into a hierarchy and copies their corners in that order; Meets then
 * walks the nodes and tests the triangles of the ranges it gets, stopping at the first hit.
 * Nothing changes after construction.
 */
using System.Runtime.CompilerServices;
using Engine.Physics;

namespace Crafts.Shapes;

/// <summary>A bounding volume hierarchy for fast ray tests against many triangles.</summary>
public sealed class TriangleTree
{
    private readonly BvhNode4[] nodes;
    /// <summary>
    /// In the order of the builder's indices, not of the given corners, because the walk yields
    /// ranges of this array.
    /// </summary>
    private readonly (Vector3 A, Vector3 B, Vector3 C)[] triangles;

    /// <summary>Builds the bounding volume hierarchy of the given triangles.</summary>
    /// <param name="corners">The positions, three for each triangle.</param>
    public TriangleTree(ReadOnlySpan<Vector3> corners)
    {
        int[] indices = [.. Enumerable.Range(0, corners.Length)];
        (nodes, indices) = TriangleTreeBuilder.Build(corners, indices);
        triangles = new (Vector3, Vector3, Vector3)[indices.Length / 3];
        for (int i = 0; i < triangles.Length; i++) triangles[i] = (corners[indices[i * 3]], corners[indices[(i * 3) + 1]], corners[indices[(i * 3) + 2]]);
    }

    /// <summary>Whether a ray hits a triangle within a distance, from either side.</summary>
    [SkipLocalsInit]
    public bool Meets(in Ray ray, float reach)
    {
        if (nodes.Length == 0) return false;
        var walk = new BvhTraversal(nodes, new Sweep(ray.Origin, Vector3.Zero, 0, ray.Direction, reach), stackalloc BvhTraversal.Branch[BvhTraversal.MaxPending]);
        while (walk.Next(reach, out int first, out int count))
            foreach (ref readonly var triangle in triangles.AsSpan(first, count))
                if (Meets(triangle, ray, reach)) return true;
        return false;
    }

    private static bool Meets(in (Vector3 A, Vector3 B, Vector3 C) triangle, in Ray ray, float reach)
    {
        var (toB, toC) = (triangle.B - triangle.A, triangle.C - triangle.A);
        var across = Vector3.Cross(ray.Direction, toC);
        float volume = Vector3.Dot(toB, across);
        // Near zero, the ray runs parallel to the plane or the triangle has no area, and the
        // divisions below would fail. The sign stays free, so both sides count.
        if (MathF.Abs(volume) < 1e-9f) return false;
        var from = ray.Origin - triangle.A;
        float u = Vector3.Dot(from, across) / volume;
        if (u is < 0 or > 1) return false;
        var up = Vector3.Cross(from, toB);
        float v = Vector3.Dot(ray.Direction, up) / volume;
        if (v < 0 || u + v > 1) return false;
        // Measured in lengths of the direction. For A (0, 0, 0), B (1, 0, 0), C (0, 1, 0) and a
        // ray from (0.25, 0.25, 1) along (0, 0, -1), u and v are 0.25 and the distance is 1.
        return Vector3.Dot(toC, up) / volume is var distance && distance > 0 && distance < reach;
    }
}
