/*
 * Generates a round stage as a root object with two child meshes, neither of which casts shadows.
 * Build has LayFloor and HangCurtain fill a MeshBuilder each and turns the results into meshes.
 * Both derive their size from Radius, which keeps floor and curtain together; the corners of the
 * square floor end up outside the curtain.
 */
using Engine.Graphics;
using Engine.Rendering;

namespace Recipes.Buildings;

/// <summary>The stage for character previews: a floor of polished boards, surrounded by a curtain.</summary>
public sealed class DressingRoom : Recipe<GameObject>
{
    private const int Boards = 34, Folds = 46;

    public float Radius = 5.5f;
    public float Height = 5;
    public Material? Boarding;
    public Material? Cloth;
    public Color Wood = new(0.4f, 0.25f, 0.16f);
    public Color Curtain = new(0.16f, 0.33f, 0.38f);

    protected override GameObject Build(RecipeContext context)
    {
        var room = context.CreateObject(nameof(DressingRoom));
        context.AddMesh(context.CreateObject("Floor", room), LayFloor().ToMesh("Floor"), Boarding, ShadowCasting.Off);
        context.AddMesh(context.CreateObject("Curtain", room), HangCurtain().ToMesh("Curtain"), Cloth, ShadowCasting.Off);
        return room;
    }

    /// <summary>Builds the floor: rows of boards, each slightly tilted, so that its reflection is offset from the next one's.</summary>
    private MeshBuilder LayFloor()
    {
        // The fixed seed lays the same boards in every build. A draw added or removed below
        // changes all boards after it.
        var dice = new SeededRandom(5);
        var floor = new MeshBuilder { Crease = 0 };
        float width = Radius * 2 / Boards;
        for (int i = 0; i < Boards; i++)
        {
            // Cutting 0.004 from either side leaves gaps of 0.008 between rows. The tilt is small
            // enough to keep the boards above the ground quad at -0.004.
            float left = (i * width) - Radius + 0.004f, right = left + width - 0.008f, tilt = dice.Between(-0.0006f, 0.0006f);
            // Rows start up to 1.6 before the edge, so that their joints don't line up. The last
            // board may run past the far edge.
            float start = -Radius + dice.Between(-1.6f, 0);
            while (start < Radius)
            {
                float end = start + dice.Between(1.8f, 3.2f);
                floor.Color = Wood * dice.Between(0.82f, 1.12f);
                floor.Quad(new(left, -tilt, start), new(left, -tilt, end - 0.006f), new(right, tilt, end - 0.006f), new(right, tilt, start));
                start = end;
            }
        }

        // The ground under the gaps.
        floor.Color = Wood * 0.2f;
        return floor.Quad(new(-Radius, -0.004f, -Radius), new(-Radius, -0.004f, Radius), new(Radius, -0.004f, Radius), new(Radius, -0.004f, -Radius));
    }

    /// <summary>Builds the curtain: folds all around the floor, darker in their depths and towards the ceiling.</summary>
    private MeshBuilder HangCurtain()
    {
        var curtain = new MeshBuilder { Crease = 60 };
        // Four steps per fold catch the middle, crest, middle and trough of each wave.
        const int rows = 5, steps = Folds * 4;
        for (int step = 0; step < steps; step++)
            for (int row = 0; row < rows; row++)
                curtain.Quad(At(step, row), At(step, row + 1), At(step + 1, row + 1), At(step + 1, row));
        return curtain.Paint((place, _, _) =>
        {
            // At the floor, folds reach from Radius - 0.25 to Radius + 0.05, so this runs from
            // -1.25 to 0.25. The blend below is then -0.625, clamped to 0 for the plain colour, up
            // to 0.125.
            float deep = (new Vector2(place.X, place.Z).Length() - Radius) / 0.2f;
            return Color.Lerp(Curtain, Curtain * 0.35f, Math.Clamp((0.5f * deep) + (0.7f * place.Y / Height), 0, 1));
        });

        Vector3 At(int step, int row)
        {
            float up = row / (float)rows, round = step * MathF.Tau / steps;
            // Both sines complete whole cycles in one turn, so the last step meets the first
            // without a seam. The inner one shifts the folds to make them uneven.
            float fold = MathF.Sin(round * Folds + (0.5f * MathF.Sin(round * 7))) * Mathx.Lerp(0.15f, 0.08f, up);
            var (sin, cos) = MathF.SinCos(round);
            return new Vector3(sin * (Radius - 0.1f + fold), up * Height, cos * (Radius - 0.1f + fold));
        }
    }
}
