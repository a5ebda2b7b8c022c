/*
 * Builds one mesh of star quads by rejection sampling: directions are drawn over the upper half of
 * the sky and kept more often inside the band that Heavens describes. The lists of positions,
 * colours and texture coordinates grow in step, four entries per star, and all draws come from one
 * seeded sequence.
 */
using Engine.Graphics;

namespace Recipes.Sky;

/// <summary>The stars, each a small quad that the shader turns to the camera. The second texture coordinates are size and twinkling phase.</summary>
public sealed class Stars : Recipe<Mesh>
{
    public int Count = 1400;
    public int Seed = 4;

    private static readonly Color[] tints = [new(1, 1, 1), new(0.8f, 0.88f, 1), new(1, 0.93f, 0.8f), new(1, 0.82f, 0.7f)];

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var (places, tint, sides, looks, corners) = (new List<Vector3>(), new List<Color32>(), new List<Vector2>(), new List<Vector2>(), new List<int>());
        while (places.Count < Count * 4)
        {
            // The arcsine spreads stars evenly over the dome instead of crowding them at the
            // zenith: a draw of 0.5 gives 30 degrees.
            float height = MathF.Asin(dice.Between(0f, 1)) * Mathx.RadiansToDegrees;
            var way = Heavens.DirectionOf(dice.Between(0f, 360), height);
            // Outside the band 45% pass. A rejected draw adds nothing, so the loop still ends with
            // Count stars.
            if (dice.Between(0f, 1) > 0.45f + (0.55f * Heavens.BandAt(way, 0.3f))) continue;
            // Few are bright.
            float bright = MathF.Pow(dice.Between(0f, 1), 5);
            var color = (Color32)tints[dice.Between(0, tints.Length - 1)].WithAlpha(0.42f + (0.58f * bright));
            var look = new Vector2(0.75f + (1.1f * bright), dice.Between(0f, 1));
            int first = places.Count;
            foreach (var side in (ReadOnlySpan<Vector2>)[new(-1, -1), new(-1, 1), new(1, 1), new(1, -1)])
            {
                // All four corners share one position; only their side tells the shader where to
                // move them.
                places.Add(way);
                tint.Add(color);
                sides.Add(side);
                looks.Add(look);
            }

            corners.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
        }

        var mesh = new Mesh { Name = nameof(Stars), Vertices = [.. places], Colors = [.. tint], Uvs = [.. sides], Bounds = Heavens.Bounds };
        mesh.SetUvs(1, [.. looks]);
        mesh.SetTriangles([.. corners]);
        return mesh;
    }
}
