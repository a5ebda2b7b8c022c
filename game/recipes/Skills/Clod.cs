/*
 * Starts from a sphere of radius 0.24 and displaces it by noise, scaled to 0.09 and sampled at
 * seven times the position, which depends on Seed.
 */
using Engine.Graphics;

namespace Recipes.Skills;

/// <summary>A lump of earth, half a metre wide.</summary>
public sealed class Clod : Recipe<Mesh>
{
    public Color Earth = new(0.34f, 0.28f, 0.3f);
    public int Seed = 1;

    protected override Mesh Build(RecipeContext context)
    {
        var noise = new Noise(Seed);
        return new MeshBuilder { Crease = 10, Color = Earth }
            .Sphere(default, 0.24f, 1)
            .Displace(place => 0.09f * noise.At(place * 7))
            .ToMesh(nameof(Clod));
    }
}
