/*
 * Builds the sheaf by revolving a profile of radius and height, then scales, roughens and shades
 * it before it adds a band around the waist.
 */
using Engine.Graphics;

namespace Recipes.Fields;

/// <summary>Cut corn, bound together and stood up to dry.</summary>
public sealed class Sheaf : Recipe<Mesh>
{
    public float Height = 1.15f;
    public int Seed = 1;
    public Color Straw = new(0.87f, 0.72f, 0.38f);

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var noise = new Noise(Seed);
        var sheaf = new MeshBuilder { Crease = 25, Color = Straw };
        sheaf.Revolve([new(0.32f, -0.05f), new(0.16f, 0.56f), new(0.17f, 0.63f), new(0.27f, 0.88f), new(0.2f, 0.98f), new(0, 1.02f)], sides: 9);
        sheaf.Deform(point => point * Height).Displace(place => noise.Fractal(place * 4, 2) * 0.07f).PaintFaces((_, _, color) => dice.Shade(color, 0.12f));
        sheaf.Color = new Color(0.55f, 0.4f, 0.2f);
        // The band comes after Deform, so Height doesn't stretch it. The offset lifts its middle
        // from 0.59 to Height * 0.59, where the waist is: 0.6785 at 1.15.
        sheaf.Revolve([new(0.18f, 0.55f), new(0.2f, 0.59f), new(0.18f, 0.63f)], new Vector3(0, (Height - 1) * 0.59f, 0), sides: 7);
        return Simplifier.AddTinyLod(sheaf.Occlude(reach: 0.8f, strength: 0.5f, rays: 24).ToMesh(nameof(Sheaf)));
    }
}
