using Engine.Graphics;

namespace Recipes.Buildings;

/// <summary>The remains of a round wooden floor: beams, and boards with gaps.</summary>
public sealed class Loft : Recipe<Mesh>
{
    public float Radius = 3.8f;

    /// <summary>Fraction of the boards that have their whole length. The others have rotted off.</summary>
    public float Kept = 0.8f;
    public int Seed = 1;
    public Color Wood = new(0.5f, 0.4f, 0.31f);

    protected override Mesh Build(RecipeContext context)
    {
        const float board = 0.34f;
        var dice = new SeededRandom(Seed);
        var loft = new MeshBuilder { Crease = 20 };
        for (float across = -Radius + board; across < Radius; across += board)
        {
            float half = MathF.Sqrt((Radius * Radius) - (across * across));
            loft.Color = dice.Shade(Wood, 0.16f);
            // Boards have rotted from the broken side on.
            float end = dice.Between(0f, 1) < Kept ? half : dice.Between(-half * 0.6f, half * 0.5f);
            loft.Beam(new Vector3(across, 0, -half), new Vector3(across, dice.Between(-0.05f, 0.02f), end), board - 0.03f, 0.06f);
        }

        loft.Color = Wood * 0.75f;
        foreach (float along in (ReadOnlySpan<float>)[-2.2f, 0, 2.2f])
        {
            float half = MathF.Sqrt((Radius * Radius) - (along * along)) + 0.2f;
            loft.Beam(new Vector3(-half, -0.16f, along), new Vector3(half, -0.16f, along), 0.24f, 0.26f);
        }

        return loft.Occlude(reach: 0.8f, strength: 0.5f, rays: 24, onGround: false).ToMesh(nameof(Loft));
    }
}
