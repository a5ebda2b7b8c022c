/*
 * Winds up, strikes and recovers once, using changed copies of Ready.Stance on a KeyPoses timeline
 * that BodyClip.Record samples. The key times are fixed numbers. The sound and hit events repeat
 * this timing by hand, so a shifted strike needs shifted events too.
 */
using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>An attack with both hands, from high above the head to the ground.</summary>
public sealed class Chop : Recipe<AnimationClip>
{
    protected override AnimationClip Build(RecipeContext context)
    {
        var stand = Ready.Stance;
        var high = stand with
        {
            Hips = new(0, 0.01f, -0.06f),
            Pelvis = new(-8, 8, 0),
            Waist = new(-10, 0, 0),
            Chest = new(-14, 0, 0),
            Neck = new(8, -4, 0),
            Head = new(10, -4, 0),
            RightArm = new(168, -4, 56, -8, new(-20, 0, 0)),
            LeftArm = new(164, -10, 66, -8, new(-20, 0, 0)),
            LeftFoot = new(new(-0.12f, 0.05f, 0.26f), Heel: 14),
            RightFoot = new(new(0.14f, 0, -0.18f), Yaw: 30, Knee: 20),
        };
        // Arm angles count from the chest, which leans about 24 + 20 + 20 = 64° forward here, so a
        // Swing of 64 leaves the right upper arm hanging almost straight down.
        var low = stand with
        {
            Hips = new(0, -0.24f, 0.12f),
            Pelvis = new(24, 0, 0),
            Waist = new(20, 0, 0),
            Chest = new(20, 0, 0),
            Neck = new(-22, 0, 0),
            Head = new(-20, 0, 0),
            RightArm = new(64, -14, 8, 8, new(50, 0, 0)),
            LeftArm = new(60, -20, 14, 8, new(30, 0, 0)),
            LeftFoot = new(new(-0.13f, 0, 0.44f), Yaw: 2, Knee: 10),
            RightFoot = new(new(0.15f, 0, -0.22f), Heel: 42, Yaw: 14, Knee: 10),
        };
        var moves = new KeyPoses { Looseness = 0.6f };
        moves.Add(0, stand);
        moves.Add(0.36f, high);
        moves.Add(0.48f, high with { Chest = new(-18, 0, 0), Hips = new(0, 0.02f, -0.08f) });
        moves.Add(0.62f, low);
        // The hips sink 3 cm below the low pose and then rise by 4 cm, so that the blow seems to
        // have weight.
        moves.Add(0.7f, low with { Hips = new(0, -0.27f, 0.13f) });
        moves.Add(0.95f, low with { Hips = new(0, -0.23f, 0.11f) });
        moves.Add(1.45f, stand);
        return BodyClip.Record(1.5f, WrapMode.Once, moves.At).Call(ClipEvents.Sound(0.48f, "Fight/Blade")).Call(ClipEvents.Hit(0.58f)).ToClip();
    }
}
