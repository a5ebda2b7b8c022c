/*
 * Builds each primitive when its property is first read and then returns the same instance while
 * that still tests as true, so a change to the mesh reaches all its users.
 */
namespace Engine.Graphics;

/// <summary>Primitive meshes of the engine.</summary>
public static class BuiltInMeshes
{
    /// <summary>An upright square with sides of one unit, which faces -z.</summary>
    public static Mesh Quad => field ? field! : field = CreateQuad();

    /// <summary>A sphere with a diameter of one unit.</summary>
    public static Mesh Sphere => field ? field! : field = CreateSphere();

    private static Mesh CreateSphere()
    {
        const int rings = 10, sides = 16;
        // One extra column repeats the first one's positions, so the last side needs no
        // wrap-around: 11 * 17 = 187 vertices.
        var facing = new Vector3[(rings + 1) * (sides + 1)];
        var triangles = new List<int>();
        for (int i = 0; i < facing.Length; i++)
        {
            var (ring, side) = (i / (sides + 1), i % (sides + 1));
            var (sine, cosine) = MathF.SinCos(side * MathF.Tau / sides);
            var (wide, up) = MathF.SinCos(ring * MathF.PI / rings);
            facing[i] = new Vector3(wide * sine, up, wide * cosine);
            // The last ring and column start no cell. For i = 0 this adds 0, 17, 1 and 1, 17, 18,
            // clockwise from outside; at the poles one of the two has no area.
            if (ring < rings && side < sides) triangles.AddRange([i, i + sides + 1, i + 1, i + 1, i + sides + 1, i + sides + 2]);
        }

        // Vertices must precede Normals, whose setter throws if the lengths differ.
        var mesh = new Mesh { Name = "Sphere", Vertices = Array.ConvertAll(facing, static point => point / 2), Normals = facing };
        mesh.SetTriangles([.. triangles]);
        return mesh;
    }

    private static Mesh CreateQuad()
    {
        var mesh = new Mesh
        {
            Name = "Quad",
            Vertices = [new Vector3(-0.5f, -0.5f, 0), new Vector3(-0.5f, 0.5f, 0), new Vector3(0.5f, 0.5f, 0), new Vector3(0.5f, -0.5f, 0)],
            Normals = [-Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ],
            Uvs = [new Vector2(0, 0), new Vector2(0, 1), new Vector2(1, 1), new Vector2(1, 0)],
        };
        // Clockwise seen from -z, matching the normals.
        mesh.SetTriangles([0, 1, 2, 0, 2, 3]);
        return mesh;
    }
}
