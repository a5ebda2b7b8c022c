using Engine.Graphics;
using Engine.Rendering;
using Packer.Landscape;
using Packer.Shapes;

namespace Packer.Recipes;

/// <summary>Grass and flowers over a whole piece of land, in squares that are shown only from near. Blades take the colour of the ground they grow from.</summary>
public sealed class Meadow : Recipe<GameObject>
{
    /// <summary>The file that says how the land lies.</summary>
    public string Plan = "";

    /// <summary>The side of the squares.</summary>
    public float Square = 14;

    /// <summary>Tufts on a hundred square metres.</summary>
    public float Density = 42;

    /// <summary>How far away the grass is shown, for a view of ordinary width.</summary>
    public float Reach = 45;

    public float Height = 0.42f;
    public int Seed = 1;

    /// <summary>Flowers grow in groups of one colour.</summary>
    public Color[] Flowers = [];

    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var ground = Ground.Of(context, Plan);
        var all = context.CreateObject(nameof(Meadow));
        int count = (int)(ground.Plan.Size / Square);
        var squares = new (Vector3 Middle, Mesh? Mesh)[count * count];
        Parallel.For(0, squares.Length, i => squares[i] = BuildSquare(ground, new Vector2(i % count, i / count) * Square, new Dice(Seed + (i * 31))));
        foreach (var (middle, mesh) in squares)
        {
            if (mesh is null) continue;
            var square = context.CreateObject("Grass", all, middle);
            var renderer = square.AddComponent<MeshRenderer>();
            renderer.Mesh = mesh;
            renderer.SharedMaterial = Surface;
            renderer.ShadowCasting = ShadowCasting.Off;
            var group = square.AddComponent<DetailGroup>();
            group.Size = 1;
            group.Levels = [new DetailLevel { ScreenHeight = 2.4f / Reach, Renderers = [renderer] }];
        }

        return all;
    }

    private (Vector3 Middle, Mesh? Mesh) BuildSquare(Ground ground, Vector2 corner, Dice dice)
    {
        var center = corner + new Vector2(Square / 2);
        var middle = new Vector3(center.X, ground.HeightAt(center), center.Y);
        var noise = new Noise(Seed);
        var plants = new MeshBuilder { Crease = 0 };
        int throws = (int)(Square * Square * Density / 100);
        for (int i = 0; i < throws; i++)
        {
            var place = corner + new Vector2(dice.Between(0, Square), dice.Between(0, Square));
            var foot = new Vector3(place.X, ground.HeightAt(place), place.Y);
            var normal = ground.NormalAt(place);
            if (ground.Relief.Cliffs.Outside(place) > 0 || ground.Paint.KindAt(foot, normal) != GroundKind.Meadow || ground.Paint.PathAt(place) < 0.15f) continue;
            float lush = noise.Fractal(foot with { Y = 0 } / 9, 2) * 1.6f;
            if (dice.Between(-0.9f, 0.5f) > lush) continue;
            var color = ground.Paint.ColorAt(foot, normal);
            AddTuft(plants, foot - middle, color, Height * (0.8f + (lush * 0.5f)), dice);
            float bloom = noise.At(new Vector3(foot.X / 13, 7, foot.Z / 13));
            if (Flowers.Length > 0 && bloom > 0.22f && dice.Between(0f, 1) < 0.7f) AddFlower(plants, foot - middle, color, Flowers[(int)(MathF.Abs(noise.At(new Vector3(foot.X / 31, 3, foot.Z / 31))) * 2.2f * Flowers.Length) % Flowers.Length], dice);
        }

        return (middle, plants.TriangleCount == 0 ? null : plants.ToMesh("Grass"));
    }

    /// <summary>A few blades that spread from one root, pale at their tips.</summary>
    private static void AddTuft(MeshBuilder plants, Vector3 foot, Color color, float height, Dice dice)
    {
        int blades = dice.Between(4, 6);
        float turn = dice.Between(0, MathF.Tau);
        for (int i = 0; i < blades; i++)
        {
            var (sin, cos) = MathF.SinCos(turn + (i * MathF.Tau / blades) + dice.Between(-0.4f, 0.4f));
            var out_ = new Vector3(cos, 0, sin);
            var across = new Vector3(-sin, 0, cos) * 0.055f;
            var root = foot + (out_ * 0.06f);
            var tip = root + (out_ * height * dice.Between(0.35f, 0.8f)) + new Vector3(0, height * dice.Between(0.7f, 1.15f), 0);
            AddBlade(plants, root - across, tip, root + across, color.WithAlpha(0.9f), Color.Lerp(color, new Color(0.87f, 0.84f, 0.48f), 0.32f).WithAlpha(0.2f));
        }
    }

    private static void AddFlower(MeshBuilder plants, Vector3 foot, Color green, Color petals, Dice dice)
    {
        var root = foot + new Vector3(dice.Between(-0.2f, 0.2f), 0, dice.Between(-0.2f, 0.2f));
        var head = root + new Vector3(dice.Between(-0.08f, 0.08f), dice.Between(0.38f, 0.6f), dice.Between(-0.08f, 0.08f));
        AddBlade(plants, root - new Vector3(0.02f, 0, 0), head, root + new Vector3(0.02f, 0, 0), green.WithAlpha(0.9f), green.WithAlpha(0.3f));
        plants.Color = dice.Shade(petals, 0.1f).WithAlpha(0.3f);
        float size = dice.Between(0.07f, 0.11f);
        var (a, b, c, d) = (head + new Vector3(size, 0.02f, 0), head + new Vector3(0, 0.02f, size), head - new Vector3(size, -0.02f, 0), head - new Vector3(0, -0.02f, size));
        var cup = head - new Vector3(0, size * 0.7f, 0);
        plants.Quad(a, d, c, b).Triangle(a, b, cup).Triangle(b, c, cup).Triangle(c, d, cup).Triangle(d, a, cup);
    }

    private static void AddBlade(MeshBuilder plants, Vector3 left, Vector3 tip, Vector3 right, Color below, Color above) =>
        plants.Add(new MeshBuilder { Crease = 0 }.Triangle(left, tip, right).Paint((place, _, _) => place == tip ? above : below));
}
