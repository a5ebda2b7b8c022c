using Engine.Graphics;

namespace Recipes.Buildings;

/// <summary>A rowing boat that floats at height 0, its bow along +z.</summary>
public sealed class Boat : Recipe<Mesh>
{
    public float Length = 3.8f;
    public float Width = 1.35f;
    public int Seed = 1;
    public Color Hull = new(0.36f, 0.5f, 0.52f);
    public Color Wood = new(0.63f, 0.5f, 0.36f);

    protected override Mesh Build(RecipeContext context)
    {
        const int Ribs = 8;
        var dice = new SeededRandom(Seed);
        var boat = new MeshBuilder { Crease = 30 };
        for (int i = 0; i < Ribs; i++)
        {
            foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            {
                var (keel, chine, rim) = RibAt(i / (float)Ribs, side);
                var (nextKeel, nextChine, nextRim) = RibAt((i + 1f) / Ribs, side);
                boat.Color = dice.Shade(Hull, 0.07f);
                AddPlank(boat, keel, chine, nextChine, nextKeel);
                boat.Color = dice.Shade(Hull, 0.07f);
                AddPlank(boat, chine, rim, nextRim, nextChine);
                boat.Color = Wood;
                boat.Beam(rim, nextRim, 0.09f, 0.07f);
            }
        }

        var (keel0, left, leftRim) = RibAt(0, -1);
        var (_, right, rightRim) = RibAt(0, 1);
        boat.Color = Hull * 0.9f;
        boat.Triangle(keel0, left, right).Triangle(right, left, keel0);
        AddPlank(boat, left, leftRim, rightRim, right);
        AddFloor(boat, Ribs);
        boat.Color = Wood;
        foreach (float along in (ReadOnlySpan<float>)[0.25f, 0.6f])
        {
            var (_, _, rim) = RibAt(along, 1);
            boat.Beam(new Vector3(-rim.X * 0.88f, 0.2f, rim.Z), new Vector3(rim.X * 0.88f, 0.2f, rim.Z), 0.26f, 0.05f);
        }

        boat.Beam(new Vector3(-0.2f, 0.34f, -Length * 0.35f), new Vector3(0.25f, 0.38f, Length * 0.22f), 0.06f, 0.05f);
        return boat.Occlude(reach: 0.8f, strength: 0.55f, onGround: false).ToMesh(nameof(Boat));
    }

    /// <summary>Returns three points of a rib on one side: at the keel, at the bend, and at the rim.</summary>
    /// <param name="share">The position of the rib: 0 at the stern, 1 at the bow.</param>
    /// <param name="side">-1 for left, 1 for right.</param>
    private (Vector3 Keel, Vector3 Chine, Vector3 Rim) RibAt(float share, float side)
    {
        float along = (share - 0.5f) * Length, full = MathF.Pow(MathF.Max(0, 1 - MathF.Pow(MathF.Max(0, (share * 1.55f) - 0.55f), 2)), 0.7f) * (0.72f + (0.28f * MathF.Min(1, share * 4)));
        float lift = MathF.Pow(MathF.Abs(share - 0.4f) * 1.4f, 2) * 0.45f, half = Width / 2 * full * side;
        return (new(0, -0.2f + lift, along), new(half * 0.78f, -0.05f + lift, along), new(half, 0.36f + lift, along + (share * 0.12f)));
    }

    /// <summary>Adds floor boards slightly above the lake's surface, to hide the water that would otherwise be visible inside the boat.</summary>
    private void AddFloor(MeshBuilder boat, int ribs)
    {
        const float height = 0.07f;
        boat.Color = Wood * 0.8f;
        for (int i = 0; i < ribs; i++)
        {
            float half = HalfAt(i / (float)ribs), next = HalfAt((i + 1f) / ribs);
            var (from, to) = (RibAt(i / (float)ribs, 1).Keel.Z, RibAt((i + 1f) / ribs, 1).Keel.Z);
            boat.Quad(new(-half, height, from), new(-next, height, to), new(next, height, to), new(half, height, from));
        }

        float HalfAt(float share)
        {
            var (keel, chine, rim) = RibAt(share, 1);
            return height < chine.Y ? chine.X * Mathx.InverseLerp(keel.Y, chine.Y, height) : Mathx.Lerp(chine.X, rim.X, Mathx.InverseLerp(chine.Y, rim.Y, height));
        }
    }

    /// <summary>Adds a plank with the given corners, visible from both sides.</summary>
    private static void AddPlank(MeshBuilder boat, Vector3 a, Vector3 b, Vector3 c, Vector3 d) => boat.Quad(a, b, c, d).Quad(d, c, b, a);
}
