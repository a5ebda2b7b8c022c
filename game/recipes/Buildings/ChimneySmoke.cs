using Engine.Graphics;

namespace Recipes.Buildings;

/// <summary>Smoke from a chimney: puffs that the shader animates.</summary>
public sealed class ChimneySmoke : Recipe<Mesh>
{
    public int Puffs = 9;

    /// <summary>Height above the chimney at which the puffs have faded out, in metres.</summary>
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
                // The phase of the puff, and its maximum height.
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
