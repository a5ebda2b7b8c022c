using Engine.Graphics;

namespace Recipes.Pictures;

/// <summary>A quad with sides of length 1. It faces -z, or up if <see cref="Lies"/> is true.</summary>
public sealed class Pane : Recipe<Mesh>
{
    public bool Lies;

    protected override Mesh Build(RecipeContext context)
    {
        const float half = 0.5f;
        Vector3 At(float x, float y) => Lies ? new Vector3(x, 0, y) : new Vector3(x, y, 0);
        var mesh = new Mesh
        {
            Name = "Pane",
            Vertices = [At(-half, -half), At(half, -half), At(-half, half), At(half, half)],
            Uvs = [new(0, 0), new(1, 0), new(0, 1), new(1, 1)],
        };
        mesh.SetTriangles([0, 2, 1, 1, 2, 3]);
        return mesh;
    }
}
