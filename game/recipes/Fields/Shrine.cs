/*
 * Stacks boxes into a base, shaft, slab and two side walls, placed in proportion to Height,
 * roughens and shades them, and then adds a roof that the noise doesn't touch.
 */
using Engine.Graphics;

namespace Recipes.Fields;

/// <summary>A stone by the wayside with a little roof, below which a candle can burn. It is open at the front and at the back.</summary>
public sealed class Shrine : Recipe<Mesh>
{
    public float Height = 1.5f;
    public int Seed = 1;
    public Color Stone = new(0.62f, 0.59f, 0.55f);
    public Color Roof = new(0.75f, 0.33f, 0.2f);

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var noise = new Noise(Seed);
        var shrine = new MeshBuilder { Crease = 20, Color = Stone };
        shrine.Box(new(0, 0.05f, 0), new(0.62f, 0.4f, 0.56f)).Box(new(0, Height * 0.36f, 0), new(0.34f, Height * 0.5f, 0.32f)).Box(new(0, Height * 0.62f, 0), new(0.52f, 0.08f, 0.48f));
        foreach (float side in (ReadOnlySpan<float>)[-1, 1]) shrine.Box(new(side * 0.2f, Height * 0.75f, 0), new(0.07f, 0.34f, 0.36f));
        shrine.Displace(place => noise.Fractal(place * 5, 2) * 0.035f).PaintFaces((_, _, color) => dice.Shade(color, 0.06f));
        shrine.Color = Roof;
        shrine.Extrude([new(-0.36f, -0.32f), new(0.36f, -0.32f), new(0.36f, 0.32f), new(-0.36f, 0.32f)], new(0, Height * 0.86f, 0), 0.24f);
        float eaves = Height * 0.9f;
        // Squeezes X to 8 per cent above the eaves, which turns the roof slab into a ridge along
        // Z. It acts on the whole shrine, so the side walls must end lower: at 1.5 their tops are
        // at 1.295 and the eaves at 1.35.
        shrine.Deform(point => point.Y > eaves ? point with { X = point.X * 0.08f } : point);
        return Simplifier.AddTinyLod(shrine.Occlude(reach: 0.5f, strength: 0.55f, rays: 32).ToMesh(nameof(Shrine)));
    }
}
