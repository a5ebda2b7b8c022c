using Engine.Physics;

namespace Crafts.Shapes;

/// <summary>Finds the triangles of a mesh that are visible from outside, by sample rays.</summary>
internal static class VisibleFaceFinder
{
    /// <summary>Distance of the sample points on a triangle, in metres. An edge has at most <see cref="MaxSteps"/> of them.</summary>
    private const float Step = 0.12f;
    private const int MaxSteps = 40;

    private const int Directions = 160;

    /// <param name="corners">The positions, three for each triangle.</param>
    /// <returns>For each triangle, whether it is visible from outside.</returns>
    public static bool[] Find(Vector3[] corners)
    {
        var tree = new TriangleTree(corners);
        var directions = AmbientOcclusionBaker.SpreadDirections(Directions);
        float size = corners.Length == 0 ? 0 : Vector3.Distance(corners.Aggregate(Vector3.Min), corners.Aggregate(Vector3.Max));
        bool[] seen = new bool[corners.Length / 3];
        Parallel.For(0, seen.Length, i => seen[i] = IsSeen(corners.AsSpan(i * 3, 3), tree, directions, size));
        return seen;
    }

    private static bool IsSeen(ReadOnlySpan<Vector3> triangle, TriangleTree tree, Vector3[] directions, float size)
    {
        var (a, b, c) = (triangle[0], triangle[1], triangle[2]);
        var facing = Mathx.NormalizeOrZero(Vector3.Cross(b - a, c - a));
        float longest = MathF.Max(Vector3.Distance(a, b), MathF.Max(Vector3.Distance(b, c), Vector3.Distance(c, a)));
        int steps = Math.Clamp((int)MathF.Ceiling(longest / Step), 3, MaxSteps);
        for (int i = 0; i < steps; i++)
        {
            for (int k = 0; k < steps - i; k++)
            {
                // The sample points keep a third of a step from the edges, where other triangles touch.
                var place = a + ((b - a) * ((i + 0.33f) / steps)) + ((c - a) * ((k + 0.33f) / steps)) + (facing * 0.002f);
                foreach (var direction in directions)
                    if (Vector3.Dot(direction, facing) > 0 && !tree.Meets(new Ray(place, direction), size)) return true;
            }
        }

        return false;
    }
}
