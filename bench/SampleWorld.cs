/*
 * Builds the collider scene on which the movement, navigation and physics benchmarks run. Build
 * clears the existing scenes and then adds ground, trees and houses, with a fixed seed so that the
 * layout repeats. OnGround is the one source of heights, for the ground's vertices, the objects on
 * it and the starting points in the benchmarks.
 */
using Engine.Physics;

namespace Bench;

/// <summary>A test scene with colliders like those of the sample game: hills of 50,000 triangles, 500 trees, 20 houses with a doorway.</summary>
internal static class SampleWorld
{
    public const float Side = 256;

    /// <summary>
    /// 158 * 158 cells of two triangles make 49,928 triangles.
    /// </summary>
    private const int Cells = 158;

    public static void Build()
    {
        Scenes.DestroyAll();
        var random = new Random(1);
        var ground = new GameObject("ground") { Layer = 10 };
        ground.AddComponent<MeshCollider>().Mesh = CreateGround();
        for (int i = 0; i < 500; i++)
        {
            var tree = new GameObject("tree");
            tree.Transform.Position = OnGround(random.NextSingle() * Side, random.NextSingle() * Side);
            var trunk = tree.AddComponent<CapsuleCollider>();
            trunk.Center = new Vector3(0, 2, 0);
            trunk.Height = 5;
            trunk.Radius = 0.3f;
        }

        for (int i = 0; i < 20; i++) AddHouse(OnGround(20 + (i % 5 * 50), 25 + (i / 5 * 60)), i * 37);
    }

    /// <summary>
    /// The exact height of the hills. Between vertices the mesh is flat, so its surface can differ
    /// a little from this value.
    /// </summary>
    public static Vector3 OnGround(float x, float z) =>
        new(x, (3 * MathF.Sin(x * 0.06f)) + (4 * MathF.Cos(z * 0.045f)) + (0.15f * MathF.Sin(x * 1.3f) * MathF.Sin(z * 1.1f)), z);

    private static CollisionMesh CreateGround()
    {
        const float step = Side / Cells;
        var vertices = new Vector3[(Cells + 1) * (Cells + 1)];
        var indices = new List<int>();
        for (int z = 0; z <= Cells; z++)
        {
            for (int x = 0; x <= Cells; x++)
            {
                int at = (z * (Cells + 1)) + x;
                vertices[at] = OnGround(x * step, z * step);
                // The last column and row only close the cells before them. Cell 0 gives the
                // triangles 0, 159, 1 and 1, 159, 160, which share an edge and wind the same way.
                if (x < Cells && z < Cells) indices.AddRange([at, at + Cells + 1, at + 1, at + 1, at + Cells + 1, at + Cells + 2]);
            }
        }

        return new CollisionMesh(vertices, [.. indices]);
    }

    private static void AddHouse(Vector3 place, float yaw)
    {
        var house = new GameObject("house") { Layer = 16 };
        house.Transform.SetPositionAndRotation(place, Mathx.Euler(0, yaw, 0));
        AddWall(house, new Vector3(0, 2, -4), new Vector3(10, 8, 0.3f));
        AddWall(house, new Vector3(-5, 2, 0), new Vector3(0.3f, 8, 8));
        AddWall(house, new Vector3(5, 2, 0), new Vector3(0.3f, 8, 8));
        // The two front walls reach from 1.5 to 5 on either side of the middle, which leaves a
        // doorway 3 wide. Walls go from 2 below the house's origin to 6 above it, so slopes open
        // no gap beneath them.
        AddWall(house, new Vector3(-3.25f, 2, 4), new Vector3(3.5f, 8, 0.3f));
        AddWall(house, new Vector3(3.25f, 2, 4), new Vector3(3.5f, 8, 0.3f));
    }

    private static void AddWall(GameObject house, Vector3 center, Vector3 size)
    {
        var wall = house.AddComponent<BoxCollider>();
        wall.Center = center;
        wall.Size = size;
    }
}
