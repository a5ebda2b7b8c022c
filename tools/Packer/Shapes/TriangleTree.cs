/*
 * Answers whether a ray hits any of a set of triangles, with a tree of bounding boxes built once
 * in the constructor. Build sorts ranges of the triangle array in place and appends nodes depth
 * first, so a node names its triangles by a range and its first child by position alone. Meets
 * walks the nodes with a stack of indices and stops at the first hit, so it tells that there is
 * one, not which is nearest.
 */
namespace Packer.Shapes;

/// <summary>Finds quickly whether a ray meets any of many triangles.</summary>
internal sealed class TriangleTree
{
    private const int LeafSize = 4;

    private readonly (Vector3 A, Vector3 B, Vector3 C)[] triangles;
    private readonly List<Node> nodes = [];

    /// <param name="corners">Three for each triangle.</param>
    public TriangleTree(IReadOnlyList<Vector3> corners)
    {
        triangles = new (Vector3, Vector3, Vector3)[corners.Count / 3];
        for (int i = 0; i < triangles.Length; i++) triangles[i] = (corners[i * 3], corners[(i * 3) + 1], corners[(i * 3) + 2]);
        if (triangles.Length > 0) Build(0, triangles.Length);
    }

    /// <param name="Next">The second child; the first follows its parent. 0 for a leaf.</param>
    private readonly record struct Node(Bounds Bounds, int Start, int Count, int Next);

    /// <summary>Whether the ray meets a triangle within a distance, from either side.</summary>
    public bool Meets(in Ray ray, float reach)
    {
        // A descent pops one index and pushes two, so the stack grows by one per level. Since
        // Build halves the counts, even an int's worth of triangles stays far below 64 levels.
        Span<int> open = stackalloc int[64];
        int count = nodes.Count > 0 ? 1 : 0;
        while (count > 0)
        {
            int index = open[--count];
            var node = nodes[index];
            if (!node.Bounds.Intersects(ray, out float distance) || distance > reach) continue;
            // 0 can mark a leaf because node 0 is the root, which is nobody's second child.
            if (node.Next > 0)
            {
                open[count++] = node.Next;
                open[count++] = index + 1;
                continue;
            }

            for (int i = node.Start; i < node.Start + node.Count; i++)
                if (Meets(triangles[i], ray, reach)) return true;
        }

        return false;
    }

    private int Build(int start, int count)
    {
        var bounds = Bounds.Empty;
        foreach (var (a, b, c) in triangles.AsSpan(start, count)) bounds = bounds.Include(a).Include(b).Include(c);
        int index = nodes.Count;
        // The node is added before its children, so that the first lands at index + 1. Next is
        // filled in afterwards, since it depends on the size of the first subtree.
        nodes.Add(new Node(bounds, start, count, 0));
        if (count <= LeafSize) return index;

        var size = bounds.Size;
        int axis = size.X >= size.Y && size.X >= size.Z ? 0 : size.Y >= size.Z ? 1 : 2;
        // Halving by count rather than by position ends the recursion even when middles coincide:
        // 10 triangles become 5 and 5, and each 5 becomes leaves of 2 and 3.
        triangles.AsSpan(start, count).Sort((one, other) => MiddleOf(one, axis).CompareTo(MiddleOf(other, axis)));
        Build(start, count / 2);
        int next = Build(start + (count / 2), count - (count / 2));
        nodes[index] = nodes[index] with { Next = next };
        return index;
    }

    /// <summary>
    /// The sum is three times the centre, which sorts the same without a division.
    /// </summary>
    private static float MiddleOf((Vector3 A, Vector3 B, Vector3 C) triangle, int axis) => triangle.A[axis] + triangle.B[axis] + triangle.C[axis];

    private static bool Meets((Vector3 A, Vector3 B, Vector3 C) triangle, in Ray ray, float reach)
    {
        var (toB, toC) = (triangle.B - triangle.A, triangle.C - triangle.A);
        var across = Vector3.Cross(ray.Direction, toC);
        float volume = Vector3.Dot(toB, across);
        // The volume is near zero when the ray runs parallel to the triangle or the triangle has
        // no area; dividing by it would give useless numbers. Its sign is ignored, so both sides
        // count.
        if (MathF.Abs(volume) < 1e-9f) return false;
        var from = ray.Origin - triangle.A;
        float u = Vector3.Dot(from, across) / volume;
        if (u is < 0 or > 1) return false;
        var up = Vector3.Cross(from, toB);
        float v = Vector3.Dot(ray.Direction, up) / volume;
        if (v < 0 || u + v > 1) return false;
        // The distance is measured in lengths of ray.Direction, so reach is in that unit too.
        return Vector3.Dot(toC, up) / volume is var distance && distance > 0 && distance < reach;
    }
}
