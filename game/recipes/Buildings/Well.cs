/*
 * Builds the well from the ground up in one mesh: three rings of stones, the water, the frame with
 * rope and bucket, and the roof. Stones and roof boards take their variation from the same seeded
 * sequence, so a change to the rings also recolours the roof. Occlusion comes after all parts are
 * added, so that they can shade each other.
 */
using Engine.Graphics;

namespace Recipes.Buildings;

/// <summary>A round well with a shingled roof and a bucket on its rope.</summary>
public sealed class Well : Recipe<Mesh>
{
    public float Radius = 0.85f;
    public int Seed = 1;
    public Color Stone = new(0.68f, 0.64f, 0.6f);
    public Color Wood = new(0.46f, 0.33f, 0.23f);
    public Color Tiles = new(0.66f, 0.36f, 0.25f);

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var well = new MeshBuilder { Crease = 20 };
        for (int row = 0; row < 3; row++) AddRing(well, row, dice);
        well.Color = new Color(0.16f, 0.24f, 0.27f);
        well.Revolve([new(0.01f, 0.42f), new(Radius * 0.8f, 0.41f)], sides: 10);

        well.Color = Wood;
        foreach (float side in (ReadOnlySpan<float>)[-1, 1]) well.Beam(new(side * Radius, 0, 0), new(side * Radius, 2.15f, 0), 0.13f, 0.13f);
        well.Beam(new(-Radius - 0.2f, 1.55f, 0), new(Radius + 0.3f, 1.55f, 0), 0.14f, 0.14f);
        // Starts inside the crossbeam and ends just below the middle of the bucket's top at 0.88,
        // so no gap shows at either end.
        well.Beam(new(0.2f, 1.5f, 0), new(0.2f, 0.85f, 0), 0.03f, 0.03f);
        well.Revolve([new(0.12f, 0.6f), new(0.17f, 0.9f), new(0.01f, 0.88f)], new Vector3(0.2f, 0, 0), sides: 8);
        foreach (float side in (ReadOnlySpan<float>)[0, 180])
        {
            for (int row = 0; row < 3; row++)
            {
                // Boards are 0.46 deep but 0.4 apart, and each lies 0.03 lower than the one nearer
                // the ridge, so they overlap like shingles.
                var board = new MeshBuilder { Crease = 20, Color = dice.Shade(Tiles, 0.12f) }.Box(new Vector3(0, 0.03f * (3 - row), -(row + 0.5f) * 0.4f), new Vector3((Radius * 2) + 0.7f, 0.06f, 0.46f));
                // The board is tilted first, then turned to its side of the roof, and last lifted
                // to the ridge.
                well.Add(board, Matrix4x4.CreateFromQuaternion(Mathx.Euler(0, side, 0) * Mathx.Euler(-36, 0, 0)) * Matrix4x4.CreateTranslation(0, 2.7f, 0));
            }
        }

        return Simplifier.AddTinyLod(well.Occlude(reach: 1, strength: 0.6f).ToMesh(nameof(Well)));
    }

    private void AddRing(MeshBuilder well, int row, SeededRandom dice)
    {
        const int Stones = 10;
        for (int i = 0; i < Stones; i++)
        {
            // Half a stone of offset per row, 18 degrees, staggers the joints.
            var (sin, cos) = MathF.SinCos((i + (row * 0.5f)) * MathF.Tau / Stones);
            // A stone is 0.62 radii long, close to the tenth of the circle it fills (0.63).
            var (middle, along) = (new Vector3(cos, 0, sin) * Radius, new Vector3(-sin, 0, cos) * Radius * 0.31f);
            middle.Y = 0.12f + (row * 0.27f);
            well.Color = dice.Shade(Stone, 0.13f);
            well.Beam(middle - along, middle + along, 0.26f + dice.Between(-0.03f, 0.03f), 0.26f);
        }
    }
}
