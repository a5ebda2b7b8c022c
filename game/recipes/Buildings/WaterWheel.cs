/*
 * Builds the axle, then for each blade number a paddle, a rim segment on both sides and, if it is
 * even, two spokes. Their corners come from one helper that turns the number into an angle around
 * the axle. The shades are drawn from one seeded sequence, so an extra draw changes those after
 * it.
 */
using Engine.Graphics;

namespace Recipes.Buildings;

/// <summary>A mill wheel, whose axle is the x axis.</summary>
public sealed class WaterWheel : Recipe<Mesh>
{
    public float Radius = 1.9f;
    public float Width = 0.9f;
    public int Blades = 12;
    public int Seed = 1;
    public Color Wood = new(0.5f, 0.37f, 0.26f);

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var wheel = new MeshBuilder { Crease = 20, Color = Wood * 0.8f };
        wheel.Beam(new(-Width, 0, 0), new(Width, 0, 0), 0.24f, 0.24f);
        Vector3 At(float blade, float reach, float side)
        {
            var (sin, cos) = MathF.SinCos(blade * MathF.Tau / Blades);
            return new Vector3(side * Width / 2, sin * reach, cos * reach);
        }

        for (int i = 0; i < Blades; i++)
        {
            wheel.Color = dice.Shade(Wood, 0.12f);
            wheel.Quad(At(i, Radius * 0.8f, -1), At(i, Radius * 1.08f, -1), At(i, Radius * 1.08f, 1), At(i, Radius * 0.8f, 1));
            // Repeats the paddle with its corners reversed, so that it has a face towards either
            // side.
            wheel.Quad(At(i, Radius * 0.8f, 1), At(i, Radius * 1.08f, 1), At(i, Radius * 1.08f, -1), At(i, Radius * 0.8f, -1));
            foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            {
                wheel.Color = dice.Shade(Wood, 0.12f);
                // The last segment ends at number Blades, a full turn, which closes the rim.
                wheel.Beam(At(i, Radius * 0.92f, side), At(i + 1, Radius * 0.92f, side), 0.1f, 0.24f);
                if (i % 2 == 0) wheel.Beam(At(i, 0, side), At(i, Radius * 0.9f, side), 0.09f, 0.09f);
            }
        }

        return wheel.ToMesh(nameof(WaterWheel));
    }
}
