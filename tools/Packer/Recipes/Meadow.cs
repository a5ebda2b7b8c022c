using Engine.Graphics;
using Engine.Rendering;
using Packer.Landscape;
using Packer.Shapes;

namespace Packer.Recipes;

/// <summary>Grass and flowers over a piece of land, in squares that are shown only from near. Blades take the colour of the ground they grow from.</summary>
public sealed class Meadow : Recipe<GameObject>
{
    /// <summary>The file that says how the land lies.</summary>
    public string Plan = "";

    /// <summary>Where it grows; without an outline, everywhere.</summary>
    public Vector2[] Outline = [];

    /// <summary>The side of the squares.</summary>
    public float Square = 12;

    /// <summary>Tufts on a square metre of open ground, and where people come by and look.</summary>
    public float Density = 0.4f;
    public float DensityAtPaths = 3;

    /// <summary>How far away the grass is shown, for a view of ordinary width.</summary>
    public float Reach = 40;

    public float Height = 0.3f;
    public int Seed = 1;

    /// <summary>Flowers grow in groups of one colour.</summary>
    public Color[] Flowers = [];

    /// <summary>How much of the land has flowers: 0 for none, 1 for all.</summary>
    public float Bloom = 0.25f;

    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var ground = Ground.Of(context, Plan);
        var area = Outline.Length > 0 ? new Course(Outline, isClosed: true) : null;
        var all = context.CreateObject(nameof(Meadow));
        int count = (int)MathF.Ceiling(ground.Plan.Size / Square);
        var squares = new (Vector3 Middle, Mesh? Mesh)[count * count];
        Parallel.For(0, squares.Length, i => squares[i] = BuildSquare(ground, area, new Vector2(i % count, i / count) * Square, new Dice(Seed + (i * 31))));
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

    private (Vector3 Middle, Mesh? Mesh) BuildSquare(Ground ground, Course? area, Vector2 corner, Dice dice)
    {
        var center = corner + new Vector2(Square / 2);
        var middle = new Vector3(center.X, ground.HeightAt(center), center.Y);
        if (area?.Outside(center) > Square) return (middle, null);
        var noise = new Noise(Seed);
        var plants = new Plants(middle, dice);
        float most = MathF.Max(Density, DensityAtPaths);
        for (int i = 0; i < Square * Square * most; i++)
        {
            var place = corner + new Vector2(dice.Between(0, Square), dice.Between(0, Square));
            float toPath = ground.Paint.PathAt(place), patch = noise.Fractal(new Vector3(place.X, 0, place.Y) / 7, 2) * 1.7f;
            float density = Mathx.Lerp(DensityAtPaths, Density, (toPath - 0.5f) / 8) * (1 + patch);
            if (toPath < 0.05f || dice.Between(0, most) > density || area?.Contains(place) == false || ground.Relief.Cliffs.Outside(place) is > 0 and < float.MaxValue) continue;
            var foot = new Vector3(place.X, ground.HeightAt(place), place.Y);
            var normal = ground.NormalAt(place);
            if (ground.Paint.KindAt(foot, normal) != GroundKind.Meadow) continue;

            var color = ground.Paint.ColorAt(foot, normal);
            plants.Slope = new Vector2(normal.X, normal.Z);
            plants.AddTuft(foot, color, Height * (1 + (patch * 0.4f)));
            if (Flowers.Length > 0 && noise.At(new Vector3(place.X / 9, 7, place.Y / 9)) > 0.5f - Bloom && dice.Between(0f, 1) < 0.5f)
                plants.AddFlower(foot, color, FlowerAt(place, noise), Height * 1.5f);
        }

        return (middle, plants.ToMesh());
    }

    private Color FlowerAt(Vector2 place, Noise noise) => Flowers[(int)(MathF.Abs(noise.At(new Vector3(place.X / 19, 3, place.Y / 19))) * 3 * Flowers.Length) % Flowers.Length];

    /// <summary>Collects blades and petals. They are lit like the ground below, whose slope is all they know. Alpha says how firmly they hold in the wind.</summary>
    private sealed class Plants(Vector3 middle, Dice dice)
    {
        private static readonly Color dryTips = new(0.9f, 0.86f, 0.5f);

        private readonly List<Vector3> places = [];
        private readonly List<Color32> colors = [];
        private readonly List<Vector2> slopes = [];

        /// <summary>How the ground leans where the next plants grow: x and z of its direction.</summary>
        public Vector2 Slope { get; set; }

        /// <summary>A few blades that spread from one root, pale at their tips.</summary>
        public void AddTuft(Vector3 foot, Color color, float height)
        {
            int blades = dice.Between(5, 7);
            float turn = dice.Between(0, MathF.Tau);
            var (low, high) = (color.WithAlpha(1), Color.Lerp(color, dryTips, dice.Between(0.14f, 0.3f)).WithAlpha(0.2f));
            for (int i = 0; i < blades; i++)
            {
                var (sin, cos) = MathF.SinCos(turn + (i * MathF.Tau / blades) + dice.Between(-0.4f, 0.4f));
                var out_ = new Vector3(cos, 0, sin);
                var across = new Vector3(-sin, 0, cos) * height * 0.11f;
                var tip = foot + (out_ * height * dice.Between(0.4f, 0.95f)) + new Vector3(0, height * dice.Between(0.7f, 1.2f), 0);
                Add(foot - across, tip, foot + across, low, high, low);
            }
        }

        public void AddFlower(Vector3 foot, Color green, Color petals, float height)
        {
            var head = foot + new Vector3(dice.Between(-0.15f, 0.15f), height * dice.Between(0.8f, 1.25f), dice.Between(-0.15f, 0.15f));
            Add(foot - new Vector3(0.015f, 0, 0), head, foot + new Vector3(0.015f, 0, 0), green.WithAlpha(1), green.WithAlpha(0.3f), green.WithAlpha(1));
            float size = dice.Between(0.06f, 0.09f), turn = dice.Between(0, MathF.Tau);
            var (light, dark) = (dice.Shade(petals, 0.1f).WithAlpha(0.3f), (petals * 0.7f).WithAlpha(0.3f));
            for (int i = 0; i < 5; i++)
            {
                Vector3 At(float step)
                {
                    var (sin, cos) = MathF.SinCos(turn + ((i + step) * MathF.Tau / 5));
                    return head + new Vector3(cos * size, size * 0.45f, sin * size);
                }

                Add(head, At(0), At(0.78f), dark, light, light);
            }
        }

        public Mesh? ToMesh()
        {
            if (places.Count == 0) return null;
            var mesh = new Mesh { Name = "Grass", Vertices = [.. places], Colors = [.. colors], Uvs = [.. slopes] };
            mesh.SetTriangles([.. Enumerable.Range(0, places.Count)]);
            return mesh;
        }

        private void Add(Vector3 a, Vector3 b, Vector3 c, Color atA, Color atB, Color atC)
        {
            slopes.AddRange([Slope, Slope, Slope]);
            places.AddRange([a - middle, b - middle, c - middle]);
            colors.AddRange([(Color32)atA, (Color32)atB, (Color32)atC]);
        }
    }
}
