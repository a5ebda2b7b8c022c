using Engine.Graphics;

namespace Recipes.Countryside;

/// <summary>The upper surface of ground mist as a mesh. Vertex alpha is the density.</summary>
public sealed class GroundMist : Recipe<Mesh>
{
    /// <summary>The path of the landscape's .land file, a <see cref="LandPlan"/>.</summary>
    public string Plan = "";

    /// <summary>The outline of the mist, in map coordinates (x and z in metres).</summary>
    public Vector2[] Outline = [];

    /// <summary>Distance inside of the outline over which the density rises from 0 to 1, in metres.</summary>
    public float Fade = 8;

    /// <summary>Height of the mist above the ground, in metres.</summary>
    public float Height = 1.1f;

    public float Step = 2.5f;

    protected override Mesh Build(RecipeContext context)
    {
        var ground = Ground.Of(context, Plan);
        var area = new Course(Outline, isClosed: true);
        Vector2 from = Outline.Aggregate(Vector2.Min), to = Outline.Aggregate(Vector2.Max);
        int columns = (int)MathF.Ceiling((to.X - from.X) / Step) + 1, rows = (int)MathF.Ceiling((to.Y - from.Y) / Step) + 1;
        var (places, colors, corners) = (new Vector3[columns * rows], new Color32[columns * rows], new List<int>());
        for (int i = 0; i < places.Length; i++)
        {
            var place = from + (new Vector2(i % columns, i / columns) * Step);
            places[i] = new Vector3(place.X, SurfaceAt(ground, place), place.Y);
            colors[i] = (Color32)Color.White.WithAlpha(TerrainHeight.Ease(0, Fade, -area.SignedDistance(place)));
            if (i % columns == 0 || i < columns) continue;
            int left = i - 1, below = i - columns;
            if (colors[i].A + colors[left].A + colors[below].A + colors[below - 1].A > 0) corners.AddRange([below - 1, left, i, below - 1, i, below]);
        }

        var mesh = new Mesh { Name = nameof(GroundMist), Vertices = places, Colors = colors };
        mesh.SetTriangles([.. corners]);
        mesh.RecalculateNormals();
        return mesh;
    }

    /// <summary>Returns the height of the mist's surface, which follows the smoothed terrain: it fills hollows and covers small bumps.</summary>
    private float SurfaceAt(Ground ground, Vector2 place)
    {
        float sum = 0;
        foreach (var aside in (ReadOnlySpan<Vector2>)[default, new(2, 0), new(-2, 0), new(0, 2), new(0, -2)]) sum += ground.HeightAt(place + aside);
        return MathF.Max(sum / 5, ground.HeightAt(place) - (Height / 2)) + Height;
    }
}
