using Engine.Graphics;
using Engine.Rendering;

namespace Recipes.Countryside;

/// <summary>Grass and flowers on an area, in squares that are shown only at short distance. The grass has the colour of the ground.</summary>
public sealed class Meadow : Recipe<GameObject>
{
    /// <summary>The path of the landscape's .land file, a <see cref="LandPlan"/>.</summary>
    public string Plan = "";

    /// <summary>The outline of the area with grass and flowers, in map coordinates (x and z in metres); empty for the whole landscape.</summary>
    public Vector2[] Outline = [];

    /// <summary>Side of the squares into which the plants are divided for culling by distance, in metres.</summary>
    public float Square = 12;

    /// <summary>Number of tufts per square metre, away from paths (Density) and at their edge (DensityAtPaths).</summary>
    public float Density = 0.4f;
    public float DensityAtPaths = 3;

    /// <summary>Maximum distance at which the grass is visible, in metres, at high quality and the default field of view.</summary>
    public float Reach = 32;

    public float Height = 0.3f;
    public int Seed = 1;

    /// <summary>Whether there is grass; otherwise there are only flowers.</summary>
    public bool HasTufts = true;

    /// <summary>The colours of the flowers, which grow in groups of one colour.</summary>
    public Color[] Flowers = [];

    /// <summary>Approximate fraction of the area in which flowers grow.</summary>
    public float Bloom = 0.25f;
    public float FlowerSize = 1;

    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var ground = Ground.Of(context, Plan);
        var area = Outline.Length > 0 ? new Course(Outline, isClosed: true) : null;
        var all = context.CreateObject(nameof(Meadow));
        int count = (int)MathF.Ceiling(ground.Plan.Size / Square);
        var squares = new (Vector3 Middle, (Mesh Near, Mesh Far)? Meshes)[count * count];
        Parallel.For(0, squares.Length, i => squares[i] = BuildSquare(ground, area, new Vector2(i % count, i / count) * Square, new SeededRandom(Seed + (i * 31))));
        foreach (var (middle, meshes) in squares)
        {
            if (meshes is not var (near, far)) continue;
            var square = context.CreateObject("Grass", all, middle);
            var group = square.AddComponent<DetailGroup>();
            group.Levels = [LevelFor(near, Reach / 2), LevelFor(far, Reach)];

            DetailLevel LevelFor(Mesh mesh, float reach) => new() { ScreenHeight = 2.4f / reach, Renderers = [context.AddMesh(square, mesh, Surface, ShadowCasting.Off)] };
        }

        return all;
    }

    private (Vector3 Middle, (Mesh Near, Mesh Far)? Meshes) BuildSquare(Ground ground, Course? area, Vector2 corner, SeededRandom dice)
    {
        var center = corner + new Vector2(Square / 2);
        var middle = new Vector3(center.X, ground.HeightAt(center), center.Y);
        if (area?.SignedDistance(center) > Square) return (middle, null);
        var noise = new Noise(Seed);
        var plants = new Plants(middle, dice);
        float most = MathF.Max(Density, DensityAtPaths);
        for (int i = 0; i < Square * Square * most; i++)
        {
            var place = corner + new Vector2(dice.Between(0, Square), dice.Between(0, Square));
            float toPath = ground.Paint.DistanceToPath(place), patch = noise.Fractal(new Vector3(place.X, 0, place.Y) / 7, 2) * 1.7f;
            float density = Mathx.Lerp(DensityAtPaths, Density, (toPath - 0.5f) / 8) * (1 + patch);
            if (toPath < 0.05f || dice.Between(0, most) > density || area?.Contains(place) == false || ground.Relief.BeyondCliffs(place) > 0) continue;
            var foot = new Vector3(place.X, ground.HeightAt(place), place.Y);
            var normal = ground.NormalAt(place);
            if (ground.Paint.KindAt(foot, normal) != GroundKind.Meadow) continue;

            var color = ground.Paint.ColorAt(foot, normal);
            plants.Slope = new Vector2(normal.X, normal.Z);
            if (HasTufts) plants.AddTuft(foot, color, Height * (1 + (patch * 0.4f)));
            if (Flowers.Length > 0 && noise.At(new Vector3(place.X / 9, 7, place.Y / 9)) > 0.5f - Bloom && dice.Between(0f, 1) < 0.5f)
                plants.AddFlower(foot, color, FlowerAt(place, noise), Height * 1.5f, FlowerSize);
        }

        return (middle, plants.ToMeshes());
    }

    private Color FlowerAt(Vector2 place, Noise noise) => Flowers[(int)(MathF.Abs(noise.At(new Vector3(place.X / 19, 3, place.Y / 19))) * 3 * Flowers.Length) % Flowers.Length];
}
