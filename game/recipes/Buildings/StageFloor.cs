/*
 * Builds a flat disc at height 0 from bands one metre wide, each cut into 48 sides, then varies
 * its brightness with noise.
 */
using Engine.Graphics;

namespace Recipes.Buildings;

/// <summary>The round floor of the asset viewer and of the stage for skills, with a coloured ring every five metres.</summary>
public sealed class StageFloor : Recipe<Mesh>
{
    public float Radius = 30;
    public Color Ground = new(0.42f, 0.5f, 0.28f);
    public Color Ring = new(0.52f, 0.52f, 0.36f);

    protected override Mesh Build(RecipeContext context)
    {
        var floor = new MeshBuilder { Crease = 60 };
        var noise = new Noise(3);
        // A fractional radius is rounded up to a whole band: 30.5 gives a floor of 31 m.
        for (float inner = 0; inner < Radius; inner++)
        {
            // Colours the bands from 4 to 5 m, 9 to 10 m and so on.
            floor.Color = inner % 5 == 4 ? Ring : Ground;
            for (int side = 0; side < 48; side++)
            {
                Vector3 At(float away, int corner)
                {
                    var (sin, cos) = MathF.SinCos(corner * MathF.Tau / 48);
                    return new Vector3(sin * away, 0, cos * away);
                }

                // In the innermost band both inner corners coincide at the centre, so this
                // triangle would have no area.
                if (inner > 0) floor.Triangle(At(inner, side), At(inner + 1, side), At(inner, side + 1));
                floor.Triangle(At(inner, side + 1), At(inner + 1, side), At(inner + 1, side + 1));
            }
        }

        return floor.Paint((place, _, color) => color * (0.94f + (0.12f * noise.Fractal(place * 0.6f, 3)))).ToMesh(nameof(StageFloor));
    }
}
