using Engine.Graphics;

namespace Recipes.Countryside;

/// <summary>The height, colour and slope of the grass for each square metre of the landscape. The game renders the part around the hero.</summary>
public sealed class GrassMap : Recipe<DataAsset>
{
    private const int Cells = 256;

    /// <summary>The path of the landscape's .land file, a <see cref="LandPlan"/>.</summary>
    public string Plan = "";

    /// <summary>The names of areas in the plan where this grass doesn't grow, since they have plants of their own.</summary>
    public string[] Without = [];

    public Mesh? Tufts;
    public Material? Surface;
    public int Seed = 1;

    protected override DataAsset Build(RecipeContext context)
    {
        var ground = Ground.Of(context, Plan);
        var others = Array.ConvertAll(Without, name => ground.Paint.FindArea(name) ?? throw new RecipeException($"{Plan} has no area called {name}."));
        var noise = new Noise(Seed);
        var cells = new Dictionary<string, object?>[Cells * Cells];
        Parallel.For(0, cells.Length, i => cells[i] = Describe(ground, others, noise, new Vector2((i / Cells) + 0.5f, (i % Cells) + 0.5f), new SeededRandom(Seed + i)));
        return context.Create<DataAsset>("MGrassData", ("GrassMat", Surface), ("GrassMesh", Tufts), ("grassList", cells));
    }

    private static Dictionary<string, object?> Describe(Ground ground, Course[] others, Noise noise, Vector2 place, SeededRandom dice)
    {
        var foot = new Vector3(place.X, ground.HeightAt(place), place.Y);
        var normal = ground.NormalAt(place);
        float toPath = ground.Paint.DistanceToPath(place);
        if (toPath < 0.35f || ground.Relief.BeyondCliffs(place) > 0 || ground.Paint.KindAt(foot, normal) != GroundKind.Meadow || Array.Exists(others, area => area.Contains(place))) return [];

        float patch = noise.Fractal(new Vector3(place.X, 0, place.Y) / 7, 2) * 1.7f;
        float height = (0.75f + (patch * 0.5f)) * Math.Clamp(toPath, 0.5f, 1) * dice.Between(0.8f, 1.2f);
        return new()
        {
            ["id"] = 1,
            ["pos"] = new Vector4(foot, 1),
            ["color"] = (Vector4)ground.Paint.ColorAt(foot, normal).ToLinear(),
            ["Attribute"] = new Vector4(-normal.X / normal.Y, -normal.Z / normal.Y, height, dice.Between(0, MathF.Tau)),
        };
    }
}
