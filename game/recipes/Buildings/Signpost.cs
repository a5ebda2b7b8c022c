using Engine.Graphics;

namespace Recipes.Buildings;

/// <summary>A signpost with boards that point in given directions (yaw in degrees). The first three are carved: a tower, a sheaf, a wave.</summary>
public sealed class Signpost : Recipe<Mesh>
{
    public float[] Ways = [0, 110, 250];
    public int Seed = 1;
    public Color Wood = new(0.58f, 0.45f, 0.32f);

    /// <summary>The carvings, each a list of outlines. x is the height above the middle of the board, y the distance from the post.</summary>
    private static readonly Vector2[][][] signs =
    [
        [[new(-0.1f, 0.16f), new(0.02f, 0.19f), new(0.02f, 0.16f), new(0.1f, 0.16f), new(0.1f, 0.2f), new(0.06f, 0.2f), new(0.06f, 0.24f), new(0.1f, 0.24f), new(0.1f, 0.28f), new(0.06f, 0.28f), new(0.06f, 0.32f), new(0.1f, 0.32f), new(0.1f, 0.36f), new(0.02f, 0.36f), new(0.02f, 0.33f), new(-0.1f, 0.36f)]],
        [Stalk(-0.08f), Stalk(-0.04f), Stalk(0), Stalk(0.04f), Stalk(0.08f), [new(-0.03f, 0.21f), new(0, 0.21f), new(0, 0.31f), new(-0.03f, 0.31f)]],
        [Wave(-0.05f), Wave(0.04f)],
    ];

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var sign = new MeshBuilder { Crease = 20, Color = Wood * 0.8f };
        sign.Sweep([new(0, -0.4f, 0), new(0.03f, 2.35f, 0), new(0.03f, 2.45f, 0)], [0.1f, 0.08f, 0.02f], sides: 6);
        for (int i = 0; i < Ways.Length; i++)
        {
            sign.Color = dice.Shade(Wood, 0.1f);
            // The arrow is built horizontally, and then set upright at the post.
            var board = new MeshBuilder { Crease = 20, Color = sign.Color }.Extrude([new(-0.14f, -0.2f), new(0.14f, -0.2f), new(0.14f, 0.75f), new(0, 0.98f), new(-0.14f, 0.75f)], default, 0.05f);
            board.Color = Wood * 0.35f;
            // The carvings are on both sides.
            foreach (var outline in i < signs.Length ? signs[i] : []) board.Extrude(outline, new Vector3(0, -0.004f, 0), 0.058f);
            sign.Add(board, Matrix4x4.CreateFromQuaternion(Mathx.Euler(0, Ways[i], 90 + dice.Between(-4f, 4))) * Matrix4x4.CreateTranslation(0.03f, 2.1f - (i * 0.36f), 0));
        }

        return sign.Occlude(reach: 0.5f, strength: 0.45f, rays: 24).ToMesh(nameof(Signpost));
    }

    /// <summary>Returns the outline of an ear of wheat that leans out of the carved sheaf on a board.</summary>
    /// <param name="lean">The distance of the ear from the middle of the sheaf, in metres; negative towards the post.</param>
    private static Vector2[] Stalk(float lean) => [new(-0.11f, 0.255f + (lean * 0.6f)), new(0.05f, 0.25f + lean), new(0.11f, 0.26f + (lean * 1.2f)), new(0.05f, 0.275f + lean), new(-0.11f, 0.265f + (lean * 0.6f))];

    private static Vector2[] Wave(float height)
    {
        var line = Enumerable.Range(0, 17).Select(i => new Vector2(height + (0.028f * MathF.Sin(i * MathF.PI / 4)), 0.08f + (i * 0.025f)));
        return [.. line, .. line.Reverse().Select(static point => point - new Vector2(0.024f, 0))];
    }
}
