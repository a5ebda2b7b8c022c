/*
 * Builds a prize wheel as separate objects for what stands still and what moves: the niche with
 * the pointer and the collider, the wheel at its hub, and two wings at their hinges. Each moving
 * mesh has its axis at its own origin, so other code only has to rotate the objects. Set Prizes
 * before building, since the number of colours determines the number of segments. Positions in
 * depth are tightly matched: wheel and pointer have to fit between the back of the niche and the
 * closed doors.
 */
using Engine.Graphics;
using Engine.Physics;
using Engine.Rendering;

namespace Recipes.Vaults;

/// <summary>A prize wheel in a niche of stone. "Wheel" rotates about z, and "Doors" has two wings that open about their outer edges.</summary>
public sealed class PrizeWheel : Recipe<GameObject>
{
    private const float Radius = 0.95f;

    /// <summary>
    /// The centre of the wheel, which pointer and doors are placed by as well. The ball on the hub
    /// reaches z = 0.16 + 0.16 = 0.32 and the closed doors begin at 0.335, so moving the hub
    /// forward by 2 cm would push it through them.
    /// </summary>
    private static readonly Vector3 hub = new(0, 1.45f, 0.16f);

    /// <summary>The colours of the prizes, clockwise from the pointer as seen from the front.</summary>
    public Color[] Prizes = [];
    public Color Stone = new(0.53f, 0.57f, 0.66f);
    public Color Wood = new(0.36f, 0.24f, 0.17f);
    public Color Brass = new(0.72f, 0.52f, 0.24f);
    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var niche = context.CreateObject(nameof(PrizeWheel));
        context.AddMesh(niche, BuildNiche().ToMesh("Niche"), Surface);
        var body = niche.AddComponent<BoxCollider>();
        (body.Center, body.Size) = (new Vector3(0, 1.5f, 0.05f), new Vector3(2.9f, 3, 0.6f));
        context.AddMesh(context.CreateObject("Wheel", niche, hub), BuildWheel().ToMesh("Wheel"), Surface, ShadowCasting.Off);
        var doors = context.CreateObject("Doors", niche);
        // The hinge is on the outer side and the wing extends towards the middle, hence the
        // opposite sign for BuildWing. "Left" is the wing at negative x.
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            context.AddMesh(context.CreateObject(side < 0 ? "Left" : "Right", doors, new Vector3(1.06f * side, hub.Y, 0.36f)), BuildWing(-side).ToMesh("Wing"), Surface);
        return niche;
    }

    private MeshBuilder BuildNiche()
    {
        var (dice, niche) = (new SeededRandom(4), new MeshBuilder { Crease = 0 });
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            for (int i = 0; i < 5; i++)
            {
                niche.Color = dice.Shade(Stone, 0.12f);
                niche.Box(new Vector3(1.27f * side, 0.26f + (i * 0.52f), 0.05f), new Vector3(0.38f + dice.Between(-0.03f, 0.03f), 0.5f, 0.6f));
            }

        for (int i = -2; i <= 2; i++)
        {
            niche.Color = dice.Shade(Stone, 0.12f);
            // Lintel and sill overlap the pillars. Their depths of 0.64 and 0.62 m differ from the
            // pillars' 0.6 m, so that the front faces don't share a plane and flicker.
            niche.Box(new Vector3(0.58f * i, 2.78f, 0.05f), new Vector3(0.56f, 0.4f, 0.64f)).Box(new Vector3(0.5f * i, 0.2f, 0.05f), new Vector3(0.48f, 0.4f, 0.62f));
        }

        niche.Color = Stone * 0.35f;
        niche.Box(new Vector3(0, 1.5f, -0.18f), new Vector3(2.3f, 2.5f, 0.1f));

        // The pointer, above the wheel.
        niche.Color = Brass;
        // The tip points down and ends 0.86 m from the hub, 9 cm inside the rim, but 10 cm in
        // front of the wheel, which can turn freely behind it.
        niche.Add(new MeshBuilder { Color = Brass, Crease = 0 }.Revolve([new(0, -0.26f), new(0.08f, 0), new(0, 0.1f)], sides: 4), hub + new Vector3(0, Radius + 0.17f, 0.1f));
        // This comes last, so that all parts of the niche take part. Wheel and doors are left out
        // because they move, and shade baked from them would stay behind.
        return niche.Occlude(reach: 0.8f, strength: 0.6f, rays: 24);
    }

    /// <summary>Builds the wheel: segments in the colours of their prizes, each with a glowing stone.</summary>
    private MeshBuilder BuildWheel()
    {
        var wheel = new MeshBuilder { Crease = 0 };
        // Without prizes the loop doesn't run, and only the ball on the hub remains; At, which
        // divides by their number, is then not called.
        for (int i = 0; i < Prizes.Length; i++)
        {
            // Segment i is centred on its angle, so prize 0 is right under the pointer while the
            // wheel isn't rotated. Of 8 prizes, number 2 is a quarter turn on, at x = -Radius.
            var (from, to, middle) = (At(i - 0.5f, Radius), At(i + 0.5f, Radius), At(i, Radius * 0.68f));
            // Alternating brightness keeps neighbours apart even if their prizes have the same
            // colour.
            wheel.Color = Prizes[i] * (i % 2 == 0 ? 0.62f : 0.5f);
            wheel.Triangle(default, from, At(i, Radius)).Triangle(default, At(i, Radius), to);
            wheel.Color = Brass;
            wheel.Beam(from * 0.2f, from, 0.035f, 0.05f).Beam(from, At(i, Radius), 0.07f, 0.09f).Beam(At(i, Radius), to, 0.07f, 0.09f);
            wheel.Add(new MeshBuilder { Color = Prizes[i], Glow = 0.4f, Crease = 0 }.Sphere(default, 0.1f, 0), middle + new Vector3(0, 0, 0.03f));
        }

        wheel.Color = Brass;
        return wheel.Sphere(default, 0.16f, 1);

        Vector3 At(float prize, float reach)
        {
            var (sin, cos) = MathF.SinCos(prize * MathF.Tau / Prizes.Length);
            return new Vector3(-sin * reach, cos * reach, 0);
        }
    }

    /// <summary>Builds one wing of the doors, with its hinge at the origin.</summary>
    /// <param name="inwards">The direction along x from the hinge to the middle: 1 or -1.</param>
    private MeshBuilder BuildWing(float inwards)
    {
        // Both wings use the same seed, so their boards have mirrored shades.
        var (dice, wing) = (new SeededRandom(6), new MeshBuilder { Crease = 0 });
        for (int i = 0; i < 4; i++)
        {
            wing.Color = dice.Shade(Wood, 0.14f);
            // Four boards at intervals of 0.264 m reach 1.05 m from the hinge, just short of the
            // middle at 1.06 m, so closed wings don't overlap.
            wing.Box(new Vector3((0.132f + (i * 0.264f)) * inwards, 0, 0), new Vector3(0.255f, 2.16f, 0.05f));
        }

        wing.Color = Brass * 0.7f;
        foreach (float height in (ReadOnlySpan<float>)[-0.75f, 0.75f]) wing.Box(new Vector3(0.5f * inwards, height, 0.03f), new Vector3(0.96f, 0.09f, 0.03f));
        return wing.Sphere(new Vector3(0.96f * inwards, 0, 0.05f), 0.05f, 1);
    }
}
