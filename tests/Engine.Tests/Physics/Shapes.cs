/*
 * Builds triangle meshes around simple geometry and computes plain distances to compare results
 * with. Both mesh builders wind their triangles so that (b - a) x (c - a) points out of the cube,
 * or up from level ground.
 */
using Engine.Physics;

namespace Engine.Tests.Physics;

/// <summary>Meshes and geometry for the tests of physics and navigation.</summary>
internal static class Shapes
{
    public static CollisionMesh Cube(float side)
    {
        var vertices = new Vector3[8];
        // Bits 0, 1 and 2 of i pick the x, y and z side, and the cube is centred on the origin: i
        // = 5 with side 2 gives (1, -1, 1).
        for (int i = 0; i < 8; i++) vertices[i] = new Vector3(i & 1, (i >> 1) & 1, i >> 2) * side - new Vector3(side / 2);
        return new CollisionMesh(vertices, [
            0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6,
            0, 1, 4, 1, 5, 4, 2, 6, 3, 3, 6, 7,
            0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5]);
    }

    /// <summary>Creates a ground of <paramref name="width"/> by <paramref name="depth"/> squares.</summary>
    /// <param name="cell">The side of a square.</param>
    /// <param name="height">Returns the height at x and z.</param>
    public static CollisionMesh Ground(int width, int depth, float cell, Func<float, float, float> height)
    {
        var vertices = new List<Vector3>();
        var indices = new List<int>();
        for (int z = 0; z <= depth; z++)
            for (int x = 0; x <= width; x++) vertices.Add(new Vector3(x * cell, height(x * cell, z * cell), z * cell));
        for (int z = 0; z < depth; z++)
        {
            for (int x = 0; x < width; x++)
            {
                // A row has width + 1 vertices: with width 2, the square at x 0, z 1 has at = 3
                // and above = 6.
                int at = (z * (width + 1)) + x, above = at + width + 1;
                indices.AddRange([at, above, at + 1, at + 1, above, above + 1]);
            }
        }

        return new CollisionMesh([.. vertices], [.. indices]);
    }

    /// <summary>
    /// A point inside the box around the origin is its own clamp, so its gap is 0; (3, 0, 0) with
    /// half (1, 1, 1) gives 2.
    /// </summary>
    public static float Gap(Vector3 point, Vector3 half) => (point - Vector3.Clamp(point, -half, half)).Length();

    public static float Distance(Vector3 from, Vector3 axis, Vector3 point)
    {
        float square = axis.LengthSquared();
        // A zero axis would give 0 / 0, which is NaN, so the segment then counts as the single
        // point from.
        float part = square == 0 ? 0 : Math.Clamp(Vector3.Dot(point - from, axis) / square, 0, 1);
        return Vector3.Distance(from + (axis * part), point);
    }
}
