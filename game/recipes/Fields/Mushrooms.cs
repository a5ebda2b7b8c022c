using Engine.Graphics;

namespace Recipes.Fields;

/// <summary>A small group of mushrooms.</summary>
public sealed class Mushrooms : Recipe<Mesh>
{
    public int Count = 3;
    public float Height = 0.2f;
    public int Seed = 1;
    public Color Cap = new(0.78f, 0.28f, 0.2f);
    public Color Stem = new(0.93f, 0.89f, 0.8f);

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var group = new MeshBuilder { Crease = 40 };
        for (int i = 0; i < Count; i++)
        {
            var (sin, cos) = MathF.SinCos((i + dice.Between(0f, 0.5f)) * MathF.Tau / Count);
            float size = Height * (i == 0 ? 1 : dice.Between(0.4f, 0.75f));
            var foot = new Vector3(cos, 0, sin) * Height * (i == 0 ? 0.1f : 0.55f);
            var top = foot + new Vector3(cos * size * 0.15f, size * 0.7f, sin * size * 0.15f);
            group.Color = dice.Shade(Stem, 0.06f);
            group.Sweep([foot - new Vector3(0, 0.03f, 0), top], [size * 0.14f, size * 0.1f], sides: 3);
            group.Color = dice.Shade(Cap, 0.1f);
            group.Revolve([new(size * 0.42f, -size * 0.04f), new(size * 0.26f, size * 0.2f), new(0, size * 0.3f)], top, sides: 5);
        }

        return group.ToMesh(nameof(Mushrooms));
    }
}
