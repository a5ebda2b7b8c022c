/*
 * Records the body's share of a jump as a KeyPoses timeline that plays once. From push on, each
 * named pose is copied from the one before, so a change carries on into later poses unless they
 * override it. Air stretches only the time between the Leave and Land events. Hips and feet have
 * no delay in KeyPoses, so they are exactly at their keys when these events come.
 */
using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>A jump: crouch, push off, draw up the legs, land softly. The upward movement of the character is not part of it.</summary>
public sealed class Jump : Recipe<AnimationClip>
{
    /// <summary>Seconds in the air.</summary>
    public float Air = 0.55f;

    protected override AnimationClip Build(RecipeContext context)
    {
        const float off = 0.2f;
        // With the default Air, the landing is at 0.2 + 0.55 = 0.75 s and the clip lasts 1.3 s.
        float land = off + Air;
        var stand = Stand.AtEase;
        var crouch = stand with
        {
            Hips = new(0, -0.2f, -0.05f),
            Pelvis = new(18, 0, 0),
            Waist = new(10, 0, 0),
            Chest = new(8, 0, 0),
            Neck = new(-10, 0, 0),
            Head = new(-14, 0, 0),
            LeftArm = new(-48, 14, 22, 10, new(-14, 0, 0)),
            RightArm = new(-48, 14, 22, 10, new(-14, 0, 0)),
            LeftFoot = new(new(-0.11f, 0, 0.03f), Heel: 6, Knee: 10),
            RightFoot = new(new(0.11f, 0, -0.02f), Heel: 6, Knee: 10),
        };
        // Hips 7.5 cm above rest and heels raised by about 60° stretch the legs for the push.
        var push = crouch with
        {
            Hips = new(0, 0.075f, 0.03f),
            Pelvis = new(-3, 0, 0),
            Waist = new(-4, 0, 0),
            Chest = new(-8, 0, 0),
            Neck = new(2, 0, 0),
            Head = new(-4, 0, 0),
            LeftArm = new(112, -14, 26, -10, new(10, 0, 0)),
            RightArm = new(104, -16, 30, -10, new(10, 0, 0)),
            LeftFoot = new(new(-0.1f, 0, 0), Heel: 58),
            RightFoot = new(new(0.1f, 0, -0.03f), Heel: 62),
        };
        // Foot heights count from the character's origin, so 0.27 and 0.17 draw up the legs and
        // don't add to the height of the jump.
        var high = push with
        {
            Hips = new(0, 0.02f, 0),
            Pelvis = new(8, 0, 0),
            Waist = new(8, 0, 0),
            Chest = new(4, 0, 0),
            LeftArm = new(62, 52, 42, 10),
            RightArm = new(52, 56, 46, 10),
            LeftFoot = new(new(-0.1f, 0.27f, 0.1f), Heel: 34),
            RightFoot = new(new(0.1f, 0.17f, -0.16f), Heel: 56),
        };
        var reach = high with
        {
            Hips = new(0, 0, -0.01f),
            LeftArm = new(26, 44, 28, 10, new(-8, 0, 0)),
            RightArm = new(20, 46, 30, 10, new(-8, 0, 0)),
            LeftFoot = new(new(-0.11f, 0.01f, 0.07f), Heel: 12),
            RightFoot = new(new(0.11f, 0.012f, -0.02f), Heel: 18),
        };
        var moves = new KeyPoses { Looseness = 0.8f };
        moves.Add(0, stand);
        moves.Add(off * 0.62f, crouch);
        moves.Add(off, push);
        moves.Add(off + (Air * 0.5f), high);
        moves.Add(land, reach);
        // The landing reuses the crouch, but 3 cm less deep and with the arms slightly forward
        // instead of swung back.
        moves.Add(land + 0.11f, crouch with { LeftArm = new(8, 26, 34, 10), RightArm = new(4, 26, 36, 10), Hips = new(0, -0.17f, -0.04f) });
        moves.Add(land + 0.5f, stand);
        return BodyClip.Record(land + 0.55f, WrapMode.Once, moves.At).Call(new ClipEvent(off, "Leave")).Call(new ClipEvent(land, "Land")).ToClip();
    }
}
