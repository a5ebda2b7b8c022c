/*
 * Makes one of two clips that meet in the same pose: the fall ends in down, and the revival starts
 * from it. Build sets up the shared poses first, then GetsUp picks the timeline that goes into
 * KeyPoses. A change to down therefore alters both clips and keeps them joined.
 */
using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>The defeat of a player: goes down on the knees and sinks back on the heels, head low, until the player is revived.</summary>
public sealed class Collapse : Recipe<AnimationClip>
{
    /// <summary>Whether to play the revival instead, from the same pose: a hand on the ground, a knee, and up.</summary>
    public bool GetsUp;

    protected override AnimationClip Build(RecipeContext context)
    {
        var stand = Ready.Stance;
        var reel = stand with { Hips = new(0.03f, -0.05f, -0.14f), Chest = new(-12, 10, 4), Neck = new(-8, 0, 0), Head = new(-14, 0, 6), LeftArm = new(20, 58, 40, 10), RightArm = new(10, 62, 36, 10) };
        // With the heels raised by 78°, the soles stand almost upright behind the body.
        var knees = stand with
        {
            Hips = new(0, -0.46f, 0.02f),
            Pelvis = new(8, 0, 0),
            Waist = new(10, 0, 0),
            Chest = new(10, 0, 0),
            Neck = new(12, 0, 0),
            Head = new(14, 0, 0),
            LeftArm = new(6, 14, 14, 10),
            RightArm = new(6, 14, 14, 10),
            LeftFoot = new(new(-0.11f, 0.05f, -0.36f), Heel: 78, Yaw: 2, Knee: 6),
            RightFoot = new(new(0.11f, 0.05f, -0.36f), Heel: 78, Yaw: 2, Knee: 6),
        };
        // Copied from knees to keep the feet planted, while the hips sink by 20 cm and move 22 cm
        // back.
        var down = knees with
        {
            Hips = new(0, -0.66f, -0.2f),
            Pelvis = new(12, 0, 2),
            Waist = new(18, 0, 0),
            Chest = new(20, 0, 2),
            Neck = new(20, 0, 0),
            Head = new(20, 4, 4),
            LeftArm = new(38, 6, 18, 10, new(-20, 0, 0)),
            RightArm = new(34, 8, 22, 10, new(-20, 0, 0)),
        };
        var moves = new KeyPoses { Looseness = 0.8f };
        if (GetsUp)
        {
            moves.Add(0, down);
            moves.Add(0.35f, down with { Hips = new(0.02f, -0.58f, -0.1f), Chest = new(26, 0, 4), RightArm = new(62, 8, 6, 10, new(-50, 0, 0)), Head = new(-8, 0, 0) });
            // Only the left foot comes forward, from z = -0.36 to 0.26; the right one stays
            // behind, which gives a half-kneeling pose.
            moves.Add(0.85f, knees with { LeftFoot = new(new(-0.13f, 0, 0.26f), Yaw: 4, Knee: 10), LeftArm = new(40, 12, 60, 10), Head = new(-10, 0, 0) });
            moves.Add(1.5f, stand);
            return BodyClip.Record(1.55f, WrapMode.Once, moves.At).Call(ClipEvents.Sound(0.5f, "People/Rise")).ToClip();
        }

        moves.Add(0, stand);
        moves.Add(0.2f, reel);
        moves.Add(0.68f, knees);
        moves.Add(0.78f, knees with { Hips = new(0, -0.49f, 0.02f) });
        moves.Add(1.3f, down);
        // The 0.3 s after the last key let the delayed parts arrive in down; the hands come last,
        // 0.1 * 0.8 = 0.08 s late.
        return BodyClip.Record(1.6f, WrapMode.Once, moves.At).Call(ClipEvents.Sound(0.66f, "People/Fall")).ToClip();
    }
}
