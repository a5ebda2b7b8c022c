/*
 * Sweeps a seven-sided body from the tail at -z to the head at +z, paints its spots, and then adds
 * the fins as flat triangles. The order matters: fins added after the painting keep the plain back
 * colour.
 */
using Engine.Graphics;

namespace Recipes.Countryside;

/// <summary>A fish, about 1 m long, that swims along +z.</summary>
public sealed class Fish : Recipe<Mesh>
{
    public Color Back = new(1, 0.3f, 0.05f);
    public Color Spots = new(1, 0.93f, 0.84f);

    /// <summary>Approximate fraction of the body that is covered by spots.</summary>
    public float Spotted = 0.3f;
    public int Seed = 1;

    protected override Mesh Build(RecipeContext context)
    {
        var noise = new Noise(Seed);
        // A larger Spotted lowers the noise threshold, so more of the body is covered: 0.3 gives a
        // threshold of 0.2.
        var fish = new MeshBuilder { Crease = 50, Color = Back }
            .Sweep([new(0, 0, -0.34f), new(0, 0, -0.12f), new(0, 0, 0.14f), new(0, 0, 0.34f), new(0, 0, 0.46f)], [0.03f, 0.1f, 0.135f, 0.1f, 0.02f], sides: 7)
            .Paint((place, _, color) => noise.At(place * 5) > 0.5f - Spotted ? Spots : color);
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            // The sign also flips the height here, which gives an upper and a lower tail lobe.
            Fin(fish, new(0, 0, -0.32f), new(0.02f * side, 0.13f * side, -0.52f), new(0, 0.02f * side, -0.44f));
            Fin(fish, new(0.1f * side, -0.03f, 0.2f), new(0.27f * side, -0.05f, 0.06f), new(0.1f * side, -0.03f, 0.1f));
        }

        Fin(fish, new(0, 0.1f, 0.14f), new(0, 0.2f, -0.06f), new(0, 0.08f, -0.14f));
        return fish.ToMesh(nameof(Fish));
    }

    /// <summary>
    /// Adds the triangle in both windings, so that the thin fin is visible from either side.
    /// </summary>
    private static void Fin(MeshBuilder fish, Vector3 a, Vector3 b, Vector3 c) => fish.Triangle(a, b, c).Triangle(a, c, b);
}
