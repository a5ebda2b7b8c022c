using Engine.Graphics;

namespace Recipes.Buildings;

/// <summary>Smoke out of a chimney: puffs that the shader lets rise, one after the other.</summary>
public sealed class ChimneySmoke : Recipe<Mesh>
{
    public int Puffs = 9;

    /// <summary>How high they rise before they are gone.</summary>
    public float Height = 7;

    protected override Mesh Build(RecipeContext context) => Build();

    internal Mesh Build()
    {
        ReadOnlySpan<Vector2> corners = [new(-1, -1), new(-1, 1), new(1, 1), new(1, -1)];
        var (places, uvs, triangles) = (new List<Vector3>(), new List<Vector2>(), new List<int>());
        for (int i = 0; i < Puffs; i++)
        {
            triangles.AddRange([places.Count, places.Count + 1, places.Count + 2, places.Count, places.Count + 2, places.Count + 3]);
            foreach (var corner in corners)
            {
                // Where it starts on its way up, and how far it gets.
                places.Add(new Vector3(0, i / (float)Puffs, Height));
                uvs.Add(corner);
            }
        }

        var mesh = new Mesh { Name = nameof(ChimneySmoke), Vertices = [.. places], Uvs = [.. uvs] };
        mesh.SetTriangles([.. triangles]);
        mesh.Bounds = Bounds.FromCenter(new Vector3(Height * 0.25f, Height / 2, 0), new Vector3(Height));
        return mesh;
    }
}
