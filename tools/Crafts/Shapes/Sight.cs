using Engine.Physics;

namespace Crafts.Shapes;

/// <summary>Finds out which triangles of a body can be seen from outside it.</summary>
internal static class Sight
{
    /// <summary>How close to each other the places of a triangle are that are looked at, in metres, and how many there may be along an edge.</summary>
    private const float Step = 0.12f;
    private const int MostSteps = 40;

    private const int Directions = 160;

    /// <param name="corners">Three for each triangle.</param>
    /// <returns>For each triangle whether light leaves any place of its front and meets nothing else.</returns>
    public static bool[] Find(Vector3[] corners)
    {
        var tree = new TriangleTree(corners);
        var directions = SkyLight.SpreadDirections(Directions);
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
        int steps = Math.Clamp((int)MathF.Ceiling(longest / Step), 3, MostSteps);
        for (int i = 0; i < steps; i++)
        {
            for (int k = 0; k < steps - i; k++)
            {
                // A third of a step off the edges, where others touch.
                var place = a + ((b - a) * ((i + 0.33f) / steps)) + ((c - a) * ((k + 0.33f) / steps)) + (facing * 0.002f);
                foreach (var direction in directions)
                    if (Vector3.Dot(direction, facing) > 0 && !tree.Meets(new Ray(place, direction), size)) return true;
            }
        }

        return false;
    }
}
