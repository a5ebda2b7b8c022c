/*
 * Builds the mesh of one clothed person from swept and revolved shapes, coloured by the look and
 * tied to the bones of the skeleton. Sew goes through trunk, skirt, legs, boots and arms; each
 * step shapes its parts, binds them to bones and puts them into one shared builder, which Sew
 * returns. Parts are modelled at their final place in the body, with y up and z forward, or moved
 * there. Neighbouring parts overlap to hide their ends, so a changed measure can open a gap at the
 * next part.
 */
using Engine.Graphics;
using Packer.Shapes;

namespace Packer.Figures;

/// <summary>Makes the bodies and clothes of people, each part on the bones that carry it.</summary>
internal sealed class Tailor(PersonLook look, Skin skin)
{
    private const float Crease = 38;

    private readonly MeshBuilder all = new();

    /// <summary>
    /// A second call would add the whole body again to the builder that the first one returned, so
    /// an instance serves for one person.
    /// </summary>
    public MeshBuilder Sew()
    {
        AddTrunk();
        AddSkirt();
        // The side is the sign of x. Joint and Limb turn a negative one into the flag that
        // Skeleton.Of takes.
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            // Nobody sees what a long skirt covers.
            if (look.Hem > 0.4f) AddLeg(side);
            // Boots are needed with every hem: their cuffs end at 0.38, just below the hem height
            // at which the legs are left out.
            AddBoot(side);
            AddArm(side);
        }

        return all;
    }

    // ---- The trunk -------------------------------------------------------------------------------------------

    private void AddTrunk()
    {
        // Each key holds half the width, half the depth and the shift forward at a height. Column
        // gives the rings a radius of 1, which Widen scales by these.
        var girth = new Keys([(0.84f, new(0.135f, 0.1f, 0, 0)), (0.93f, new(0.146f, 0.11f, 0, 0)), (1.02f, new(0.132f, 0.1f, 0.004f, 0)), (1.18f, new(0.158f, 0.112f, 0.008f, 0)),
            (1.3f, new(0.172f, 0.112f, 0.002f, 0)), (1.38f, new(0.125f, 0.088f, -0.012f, 0)), (1.43f, new(0.062f, 0.06f, -0.02f, 0))]);
        var spine = skin.Along(0.06f, Skeleton.Pelvis, Skeleton.Waist, Skeleton.Chest);
        Add(new MeshBuilder { Color = look.Tunic, Crease = Crease }.Revolve(Column(0.84f, 0.95f, 1.02f, 1.1f, 1.2f, 1.3f, 1.37f, 1.43f), sides: 10).Bend(place => Widen(place, girth)), spine);

        // The rings lie in two close pairs. Widen puts the inner two 0.016 outside the tunic and
        // the outer two 0.002, which makes a raised band with steep edges. The limits 0.9655 and
        // 1.0185 have to stay between the rings of each pair.
        var belt = new MeshBuilder { Color = look.Leather, Crease = 30 }.Revolve(Column(0.965f, 0.966f, 1.018f, 1.019f), sides: 10)
            .Bend(place => Widen(place, girth, place.Y is > 0.9655f and < 1.0185f ? 0.016f : 0.002f));
        // The colour applies to what is added from here on. The buckle comes after Bend, so Widen
        // doesn't distort it.
        belt.Color = look.Trim;
        belt.Box(new Vector3(0.012f, 0.992f, 0.128f), new Vector3(0.05f, 0.042f, 0.012f));
        Add(belt, skin.Along(0.05f, Skeleton.Pelvis, Skeleton.Waist));

        var neck = new MeshBuilder { Color = look.Skin, Crease = 60 }.Sweep([new(0, 1.39f, -0.02f), new(0, 1.46f, -0.014f), new(0, 1.53f, -0.004f)], [0.052f, 0.047f, 0.05f], 8);
        Add(neck, skin.Along(0.03f, Skeleton.Chest, Skeleton.Neck, Skeleton.Head));
    }

    /// <summary>The part of the tunic below the belt. It hangs from the hips, and the thighs push it.</summary>
    private void AddSkirt()
    {
        // A lower hem is wider: at 0.4 the flare is 0.57 * 0.19 = 0.108, so half the width there
        // is 0.266. The hem has to stay below 0.95, as Loose divides by the difference.
        float hem = look.Hem, flare = (0.97f - hem) * 0.19f;
        var girth = new Keys([(hem, new(0.158f + flare, 0.122f + flare, 0, 0)), (0.97f, new(0.15f, 0.114f, 0, 0))]);
        float middle = (hem + 0.97f) / 2;
        // The profile starts inside, 0.1 above the hem, and turns around the edge to the outside,
        // which gives the cloth thickness. It ends at 0.97, behind the belt. Six folds deepen from
        // nothing at 0.95 to 5 percent at the hem; with twelve sides, each has just two corners.
        var skirt = new MeshBuilder { Color = look.Tunic, Crease = 25 }
            .Revolve([new(0.86f, hem + 0.1f), new(0.97f, hem), new(1, hem), new(1, hem + 0.03f), new(1, middle), new(1, 0.97f)], sides: 12)
            .Bend(place => Widen(place, girth) is var wide && MathF.Atan2(place.X, place.Z) is var round ? wide * new Vector3(1 + (0.05f * MathF.Cos(round * 6) * Loose(place.Y)), 1, 1 + (0.05f * MathF.Cos(round * 6) * Loose(place.Y))) : wide)
            .PaintFaces((place, _, color) => place.Y < hem + 0.028f ? look.Trim * 0.9f : color);
        // Passes from one thigh to the other between x = -0.1 and 0.1, so that a stride stretches
        // the cloth in the middle.
        var thighs = Skin.Mix(skin.On(Skeleton.Of(true, Skeleton.Thigh)), skin.On(Skeleton.Of(false, Skeleton.Thigh)), static place => Mathx.SmoothStep(0.5f + (place.X / 0.2f)));
        // The thighs' share grows from 0 at 0.95 to 0.92 at the hem. The power raises it early, to
        // about 0.57 halfway.
        Add(skirt, Skin.Mix(skin.On(Skeleton.Pelvis), thighs, place => 0.92f * MathF.Pow(Loose(place.Y), 0.7f)));

        float Loose(float height) => Math.Clamp((0.95f - height) / (0.95f - hem), 0, 1);
    }

    // ---- Legs ------------------------------------------------------------------------------------------------

    private void AddLeg(float side)
    {
        // Reaches up into the trunk and down to 0.3, inside the boot, whose shaft ends at 0.355.
        var leg = new MeshBuilder { Color = look.Trousers, Crease = Crease }.Sweep(
            [new(0.085f * side, 0.9f, 0), new(0.09f * side, 0.78f, 0.004f), new(0.093f * side, 0.62f, 0.01f), new(0.095f * side, 0.5f, 0.014f), new(0.095f * side, 0.4f, 0.002f), new(0.095f * side, 0.3f, -0.006f)],
            [0.055f, 0.062f, 0.07f, 0.063f, 0.061f, 0.056f], 8);
        Add(leg, skin.Along(0.05f, [.. Limb(side, Skeleton.Thigh, Skeleton.Calf, Skeleton.Foot)]));
    }

    private void AddBoot(float side)
    {
        var boot = new MeshBuilder { Color = look.Leather, Crease = Crease };
        boot.Sweep([new(0.095f * side, 0.06f, -0.02f), new(0.095f * side, 0.12f, -0.018f), new(0.095f * side, 0.22f, -0.012f), new(0.095f * side, 0.355f, -0.004f)], [0.046f, 0.047f, 0.057f, 0.068f], 8);
        // Shaped around the origin. Keeping y at 0 or more flattens the sole: the ring with centre
        // 0.044 and radius 0.048 would otherwise reach down to -0.004.
        var foot = new MeshBuilder { Color = look.Leather, Crease = Crease }
            .Sweep([new(0, 0.045f, -0.082f), new(0, 0.048f, -0.05f), new(0, 0.052f, 0.02f), new(0, 0.044f, 0.1f), new(0, 0.034f, 0.148f), new(0, 0.027f, 0.176f)], [0.026f, 0.044f, 0.047f, 0.048f, 0.04f, 0.018f], 10)
            .Bend(place => new Vector3(place.X + (0.01f * MathF.Max(0, place.Z * 6) * 0.3f), MathF.Max(place.Y, 0.0f), place.Z))
            .PaintFaces((place, _, color) => place.Y < 0.018f ? color * 0.55f : color);
        // Turns the foot about its own origin first, then moves it below the leg. The other order
        // would swing it around the middle of the body.
        boot.Add(foot, Matrix4x4.CreateScale(1, 1, 1) * Matrix4x4.CreateFromQuaternion(Mathx.Euler(0, 4 * side, 0)) * Matrix4x4.CreateTranslation(0.095f * side, 0, 0));
        boot.Color = Color.Lerp(look.Leather, look.Trim, 0.35f);
        boot.Revolve([new(0.066f, 0.325f), new(0.077f, 0.33f), new(0.08f, 0.375f), new(0.06f, 0.38f)], new Vector3(0.095f * side, 0, -0.004f), 8);
        Add(boot, skin.Along(0.035f, [.. Limb(side, Skeleton.Thigh, Skeleton.Calf, Skeleton.Foot, Skeleton.Toe)]));
    }

    // ---- Arms ------------------------------------------------------------------------------------------------

    private void AddArm(float side)
    {
        var (shoulder, elbow, wrist) = (Joint(side, Skeleton.UpperArm), Joint(side, Skeleton.Forearm), Joint(side, Skeleton.Hand));
        // Starts inward of the shoulder and narrows to 0.03 at 30 percent of the forearm. The
        // bracer starts at 18 percent with a radius of 0.04, so it covers that end.
        var sleeve = new MeshBuilder { Color = look.Shirt, Crease = Crease }.Sweep(
            [shoulder - new Vector3(0.075f * side, -0.004f, 0), shoulder + new Vector3(0.012f * side, -0.012f, 0), Vector3.Lerp(shoulder, elbow, 0.45f), Vector3.Lerp(shoulder, elbow, 0.92f), Vector3.Lerp(elbow, wrist, 0.22f), Vector3.Lerp(elbow, wrist, 0.3f)],
            [0.04f, 0.053f, 0.055f, 0.05f, 0.054f, 0.03f], 8);
        var bracer = new MeshBuilder { Color = look.Leather, Crease = Crease }.Sweep(
            [Vector3.Lerp(elbow, wrist, 0.18f), Vector3.Lerp(elbow, wrist, 0.4f), Vector3.Lerp(elbow, wrist, 0.96f)], [0.04f, 0.041f, 0.032f], 8);
        string[] limb = [.. Limb(side, Skeleton.UpperArm, Skeleton.Forearm, Skeleton.Hand)];
        // The chest's share falls from 0.8 at 0.12 from the middle to 0 at 0.176, so the shoulder
        // end stays with the trunk.
        Add(sleeve, Skin.Mix(skin.Along(0.04f, limb), skin.On(Skeleton.Chest), place => 0.8f - ((MathF.Abs(place.X) - 0.12f) / 0.07f)));
        Add(bracer, skin.Along(0.03f, limb));

        // Hangs down from a wrist at the origin. Bend flattens the palm only, as the thumb is
        // added after it.
        var hand = new MeshBuilder { Color = look.Skin, Crease = 45 }
            .Sweep([new(0, 0.012f, 0), new(0, -0.03f, 0.002f), new(0, -0.075f, 0.004f), new(0, -0.125f, 0.002f), new(0, -0.16f, -0.004f)], [0.026f, 0.034f, 0.039f, 0.032f, 0.014f], 7)
            .Bend(static place => place with { X = place.X * 0.55f })
            .Sweep([new(0, -0.02f, 0.022f), new(0, -0.055f, 0.046f), new(0, -0.088f, 0.054f)], [0.014f, 0.013f, 0.006f], 5);
        var along = Mathx.FromToRotation(-Vector3.UnitY, wrist - elbow);
        // Can be bound before it is moved, as one bone carries the whole hand.
        all.Add(hand.Bind(skin.On(Skeleton.Of(side < 0, Skeleton.Hand))), Matrix4x4.CreateFromQuaternion(along) * Matrix4x4.CreateTranslation(wrist));
    }

    // ---- Helpers ---------------------------------------------------------------------------------------------

    private void Add(MeshBuilder part, Func<Vector3, BoneWeight> bones) => all.Add(part.Bind(bones));

    private static Vector3 Joint(float side, string part) => Skeleton.PlaceOf(Skeleton.Of(side < 0, part));

    private static IEnumerable<string> Limb(float side, params string[] parts) => parts.Select(part => Skeleton.Of(side < 0, part));

    /// <summary>A column one unit thick, with rings at heights.</summary>
    private static Vector2[] Column(params float[] heights) => Array.ConvertAll(heights, static height => new Vector2(1, height));

    /// <summary>Gives a column its girth: for each height how wide and deep it is, and how far forward.</summary>
    private static Vector3 Widen(Vector3 place, Keys girth, float more = 0)
    {
        // With 0.016 more, the front point (0, 1.02, 1) gets z = 0.1 + 0.016 + 0.004 = 0.12.
        // Heights stay as they are.
        var size = girth.At(place.Y);
        return new Vector3(place.X * (size.X + more), place.Y, (place.Z * (size.Y + more)) + size.Z);
    }
}
