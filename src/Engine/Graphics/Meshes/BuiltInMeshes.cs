namespace Engine.Graphics;

/// <summary>Meshes that the layer brings along.</summary>
public static class BuiltInMeshes
{
    /// <summary>A square of one unit that stands on end and faces -z.</summary>
    public static Mesh Quad => field ? field! : field = CreateQuad();

    private static Mesh CreateQuad()
    {
        var mesh = new Mesh
        {
            Name = "Quad",
            Vertices = [new Vector3(-0.5f, -0.5f, 0), new Vector3(-0.5f, 0.5f, 0), new Vector3(0.5f, 0.5f, 0), new Vector3(0.5f, -0.5f, 0)],
            Normals = [-Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ],
            Uvs = [new Vector2(0, 0), new Vector2(0, 1), new Vector2(1, 1), new Vector2(1, 0)],
        };
        mesh.SetTriangles([0, 1, 2, 0, 2, 3]);
        return mesh;
    }
}
