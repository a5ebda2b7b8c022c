using Engine.Graphics;

namespace Recipes.Fields;

/// <summary>A hive of coiled straw on a bench.</summary>
public sealed class Beehive : Recipe<Mesh>
{
    public int Coils = 8;
    public int Seed = 1;
    public Color Straw = new(0.85f, 0.67f, 0.34f);
    public Color Wood = new(0.5f, 0.4f, 0.3f);

    protected override Mesh Build(RecipeContext context)
    {
        const float bench = 0.5f, height = 0.62f;
        var dice = new SeededRandom(Seed);
        var hive = new MeshBuilder { Crease = 20, Color = Wood };
        hive.Box(new(0, bench - 0.04f, 0), new(0.95f, 0.07f, 0.7f));
        foreach (var leg in (ReadOnlySpan<Vector2>)[new(-0.36f, -0.24f), new(0.36f, -0.24f), new(-0.36f, 0.24f), new(0.36f, 0.24f)])
            hive.Beam(new(leg.X * 1.15f, -0.3f, leg.Y * 1.15f), new(leg.X, bench - 0.05f, leg.Y), 0.07f, 0.07f);

        var profile = new List<Vector2>();
        for (int i = 0; i < Coils; i++)
        {
            float share = i / (float)Coils;
            float radius = 0.31f * MathF.Sqrt(1 - (share * share * 0.94f));
            profile.Add(new(radius - 0.018f, bench + (share * height)));
            profile.Add(new(radius + 0.012f, bench + ((share + (0.5f / Coils)) * height)));
        }

        profile.Add(new(0, bench + height + 0.02f));
        hive.Color = Straw;
        hive.Add(new MeshBuilder { Crease = 60, Color = Straw }.Revolve([.. profile], sides: 12).PaintFaces((_, _, color) => dice.Shade(color, 0.07f)));
        hive.Color = new Color(0.14f, 0.1f, 0.07f);
        hive.Box(new(0, bench + 0.06f, 0.3f), new(0.13f, 0.07f, 0.04f));
        return Simplifier.AddTinyLod(hive.Occlude(reach: 0.5f, strength: 0.5f, rays: 32).ToMesh(nameof(Beehive)));
    }
}
