using Engine.Graphics;

namespace Recipes.Buildings;

/// <summary>A stone bridge with one arch and low walls, from bank to bank.</summary>
public sealed class Bridge : Recipe<GameObject>
{
    private const int Steps = 12;

    /// <summary>The path of the landscape's .land file, a <see cref="LandPlan"/>.</summary>
    public string Plan = "";

    /// <summary>The ends of the bridge, From and To, in map coordinates (x and z in metres).</summary>
    public Vector2 From;
    public Vector2 To;

    public float Width = 3;

    /// <summary>Height of the middle of the deck above the straight line between the ends, in metres.</summary>
    public float Rise = 0.7f;

    public int Seed = 1;
    public Color Stone = new(0.68f, 0.64f, 0.6f);
    public Color Paving = new(0.76f, 0.69f, 0.57f);
    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var ground = Ground.Of(context, Plan);
        var (start, end) = (OnGround(ground, From), OnGround(ground, To));
        var bridge = context.CreateObject(nameof(Bridge), position: start);
        var way = end - start;
        float length = new Vector2(way.X, way.Z).Length();
        bridge.Transform.LocalRotation = Mathx.Euler(0, MathF.Atan2(way.X, way.Z) * Mathx.RadiansToDegrees, 0);

        context.AddMesh(bridge, Simplifier.AddTinyLod(BuildStones(length, way.Y).Occlude(reach: 1.2f, strength: 0.4f, onGround: false).ToMesh(nameof(Bridge))), Surface);
        bridge.Layer = context.FindLayer("Ground");
        context.AddCollider(bridge, BuildDeck(length, way.Y), "Deck");
        return bridge;
    }

    private static Vector3 OnGround(Ground ground, Vector2 place) => new(place.X, ground.HeightAt(place), place.Y);

    /// <summary>Returns the height of the deck above the start of the bridge, at a fraction of the length.</summary>
    /// <param name="climb">Height of the end above the start.</param>
    private float Top(float share, float climb) => (climb * share) + (Rise * MathF.Sin(share * MathF.PI)) + 0.03f;

    /// <summary>Returns the height of the bridge's underside above its start, at a fraction of its length: an arch between two piers.</summary>
    private float Bottom(float share, float climb)
    {
        float arch = 1 - MathF.Pow(MathF.Abs((share * 2) - 1) / 0.68f, 2);
        return arch <= 0 ? (climb * share) - 2.2f : Mathx.Lerp((climb * share) - 2.2f, Top(share, climb) - 0.45f, MathF.Sqrt(arch));
    }

    private MeshBuilder BuildStones(float length, float climb)
    {
        var dice = new SeededRandom(Seed);
        var stones = new MeshBuilder { Crease = 24 };
        float half = Width / 2;
        for (int i = 0; i < Steps; i++)
        {
            var (a, b) = (i / (float)Steps, (i + 1f) / Steps);
            var (highA, highB, lowA, lowB) = (Top(a, climb), Top(b, climb), Bottom(a, climb), Bottom(b, climb));
            float from = a * length, to = b * length;
            stones.Color = dice.Shade(Paving, 0.07f);
            stones.Quad(new(-half, highA, from), new(-half, highB, to), new(half, highB, to), new(half, highA, from));
            stones.Color = dice.Shade(Stone * 0.75f, 0.08f);
            stones.Quad(new(half, lowA, from), new(half, lowB, to), new(-half, lowB, to), new(-half, lowA, from));
            foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            {
                stones.Color = dice.Shade(Stone, 0.1f);
                Vector3 At(float height, float along) => new(side * (half + 0.16f), height, along);
                if (side > 0) stones.Quad(At(lowA, from), At(highA + 0.1f, from), At(highB + 0.1f, to), At(lowB, to));
                else stones.Quad(At(lowB, to), At(highB + 0.1f, to), At(highA + 0.1f, from), At(lowA, from));
                stones.Color = dice.Shade(Stone, 0.12f);
                float height = dice.Between(0.55f, 0.68f);
                stones.Beam(new(side * half, ((highA + highB) / 2) + (height / 2) - 0.08f, from + 0.02f), new(side * half, ((highA + highB) / 2) + (height / 2) - 0.08f, to - 0.02f), 0.34f, height);
            }
        }

        return stones;
    }

    private MeshBuilder BuildDeck(float length, float climb)
    {
        var deck = new MeshBuilder();
        float half = Width / 2;
        for (int i = 0; i < Steps; i++)
        {
            var (a, b) = (i / (float)Steps, (i + 1f) / Steps);
            var (highA, highB, from, to) = (Top(a, climb), Top(b, climb), a * length, b * length);
            deck.Quad(new(-half, highA, from), new(-half, highB, to), new(half, highB, to), new(half, highA, from));
            foreach (float side in (ReadOnlySpan<float>)[-half, half]) deck.Beam(new(side, ((highA + highB) / 2) + 0.5f, from), new(side, ((highA + highB) / 2) + 0.5f, to), 0.34f, 1.1f);
        }

        return deck;
    }
}
