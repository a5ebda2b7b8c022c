using Engine.Graphics;

namespace Recipes.Fields;

/// <summary>An old coat and a hat on two sticks, stuffed with straw.</summary>
public sealed class Scarecrow : Recipe<Mesh>
{
    public int Seed = 1;
    public Color Coat = new(0.36f, 0.42f, 0.52f);
    public Color Hat = new(0.42f, 0.29f, 0.2f);
    public Color Straw = new(0.87f, 0.74f, 0.42f);

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var noise = new Noise(Seed);
        var figure = new MeshBuilder { Crease = 30, Color = new Color(0.42f, 0.32f, 0.23f) };
        figure.Beam(new(0, -0.4f, 0), new(0, 1.5f, 0), 0.08f, 0.08f).Beam(new(-0.85f, 1.32f, 0), new(0.85f, 1.4f, 0.04f), 0.06f, 0.06f);

        var coat = new MeshBuilder { Crease = 25, Color = Coat };
        coat.Revolve([new(0.36f, 0.55f), new(0.24f, 0.95f), new(0.27f, 1.3f), new(0.09f, 1.47f)], sides: 8);
        coat.Deform(static point => point with { Z = point.Z * 0.6f });
        coat.Sweep([new(0.15f, 1.33f, 0), new(0.44f, 1.34f, 0.02f), new(0.72f, 1.26f, 0.03f)], [0.13f, 0.12f, 0.15f], sides: 6);
        coat.Sweep([new(-0.15f, 1.33f, 0), new(-0.44f, 1.3f, 0), new(-0.7f, 1.2f, 0)], [0.13f, 0.12f, 0.15f], sides: 6);
        coat.Displace(place => noise.Fractal(place * 5, 2) * 0.05f).PaintFaces((_, _, color) => dice.Shade(color, 0.08f));
        figure.Add(coat);

        figure.Color = Straw;
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            for (int i = 0; i < 5; i++)
                figure.Sweep([new(side * 0.68f, 1.24f, 0), new(side * dice.Between(0.84f, 0.95f), dice.Between(1.05f, 1.32f), dice.Between(-0.12f, 0.12f))], [0.035f, 0.008f], sides: 3);
        }

        figure.Color = new Color(0.85f, 0.76f, 0.58f);
        figure.Sphere(new(0, 1.66f, 0.01f), 0.19f, detail: 1);
        figure.Color = new Color(0.16f, 0.13f, 0.12f);
        figure.Box(new(-0.07f, 1.69f, 0.175f), new(0.045f, 0.05f, 0.03f)).Box(new(0.075f, 1.7f, 0.175f), new(0.045f, 0.05f, 0.03f)).Box(new(0.01f, 1.59f, 0.17f), new(0.13f, 0.02f, 0.03f));
        figure.Color = Hat;
        figure.Revolve([new(0.36f, 1.75f), new(0.19f, 1.8f), new(0.16f, 1.95f), new(0.03f, 2.12f)], sides: 9);
        return Simplifier.AddTinyLod(figure.Occlude(reach: 0.6f, strength: 0.5f).ToMesh(nameof(Scarecrow)));
    }
}
