/*
 * Revolves a profile that climbs outwards to a rim at 0.95 and returns inside to the middle.
 * Deform precedes Paint, so the foam follows the ragged heights, from 0.45 up.
 */
using Engine.Graphics;

namespace Recipes.Skills;

/// <summary>Water that leaps out of the ground: a crown with a ragged white edge.</summary>
public sealed class Spout : Recipe<Mesh>
{
    public Color Water = new(0.16f, 0.66f, 0.7f, 0.92f);
    public Color Foam = new(0.9f, 1, 0.98f, 0.94f);
    public int Seed = 1;

    protected override Mesh Build(RecipeContext context) => new MeshBuilder { Crease = 35, Color = Water }
        .Revolve([new(0.34f, 0), new(0.42f, 0.45f), new(0.62f, 0.95f), new(0.2f, 0.34f), new(0, 0.25f)], sides: 12)
        .Deform(place => place with { Y = place.Y * (1 + (Ragged(MathF.Atan2(place.Z, place.X)) * Mathx.SmoothStep(place.Y - 0.2f))) })
        .Paint((place, _, color) => Color.Lerp(color, Foam, Mathx.SmoothStep((place.Y - 0.45f) / 0.5f)))
        .ToMesh(nameof(Spout));

    /// <summary>
    /// Whole multiples of the angle make the wave meet itself where Atan2 jumps from pi to -pi.
    /// </summary>
    private float Ragged(float angle) => (0.22f * MathF.Sin((angle * 3) + Seed)) + (0.2f * MathF.Sin((angle * 5) + (Seed * 2.3f)));
}
