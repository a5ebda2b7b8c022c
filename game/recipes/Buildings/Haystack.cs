/*
 * Makes a single mesh from a revolved, roughened body of hay and the tip of a pole, repeatable for
 * a given Seed.
 */
using Engine.Graphics;

namespace Recipes.Buildings;

/// <summary>Hay piled around a pole.</summary>
public sealed class Haystack : Recipe<Mesh>
{
    public float Height = 2.6f;
    public int Seed = 1;
    public Color Hay = new(0.87f, 0.72f, 0.38f);

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var noise = new Noise(Seed);
        var stack = new MeshBuilder { Crease = 30, Color = Hay };
        // Points are radius and height. The profile starts below the ground to hide the rim and
        // closes at radius 0.
        stack.Revolve([new(Height * 0.36f, -0.1f), new(Height * 0.44f, Height * 0.22f), new(Height * 0.4f, Height * 0.5f), new(Height * 0.2f, Height * 0.82f), new(0, Height)], sides: 11);
        stack.Displace(place => noise.Fractal(place * 1.6f, 2) * 0.22f).PaintFaces((_, _, color) => dice.Shade(color, 0.09f));
        stack.Color = new Color(0.45f, 0.34f, 0.25f);
        // Added after the displacement and face colours, the pole stays smooth and evenly
        // coloured. It starts inside the hay.
        stack.Sweep([new(0, Height * 0.8f, 0), new(0.05f, Height * 1.22f, 0)], [0.06f, 0.04f], sides: 5);
        return Simplifier.AddTinyLod(stack.Occlude(reach: 1.2f, strength: 0.6f).ToMesh(nameof(Haystack)));
    }
}
