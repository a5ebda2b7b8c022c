/*
 * Builds a one-shot attack from key poses, in which hit and through are copies of the pose before
 * with some parts replaced. The body winds up to one side, whips across to the other in a tenth of
 * a second and takes much longer to recover. Sound and hit events use the same time axis as the
 * keys, so whoever retimes the keys has to move the events too.
 */
using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>An attack from the right shoulder down across the body, with preparation and follow-through.</summary>
public sealed class Strike : Recipe<AnimationClip>
{
    /// <summary>Angle between hand and forearm at the hit, in degrees.</summary>
    private const float Wrist = 18;

    protected override AnimationClip Build(RecipeContext context)
    {
        var stand = Stand.AtEase;
        var gather = stand with
        {
            Hips = new(0.05f, -0.05f, -0.07f),
            Pelvis = new(-2, 24, 2),
            Waist = new(-4, 14, 2),
            Chest = new(-7, 16, 3),
            Neck = new(4, -22, 0),
            Head = new(2, -24, -2),
            RightArm = new(-38, 118, 82, 30, new(-25, 0, 0)),
            LeftArm = new(52, 22, 34, 20, new(10, 0, 0)),
            LeftFoot = new(new(-0.14f, 0, 0.24f), Yaw: 4, Knee: 4),
            RightFoot = new(new(0.14f, 0, -0.2f), Heel: 4, Yaw: 38, Knee: 28),
        };
        // The left foot steps ahead by 0.12 (z from 0.24 to 0.36), while the right one stays in
        // place and only changes heel, yaw and knee.
        var hit = gather with
        {
            Hips = new(-0.05f, -0.115f, 0.15f),
            Pelvis = new(6, -16, -2),
            Waist = new(9, -12, -2),
            Chest = new(13, -18, -4),
            Neck = new(-8, 14, 0),
            Head = new(-10, 16, 2),
            RightArm = new(72, 6, 14, 16, new(Wrist, 0, 0)),
            LeftArm = new(-34, 26, 52, 10, new(-10, 0, 0)),
            LeftFoot = new(new(-0.13f, 0, 0.36f), Yaw: 2, Knee: 4),
            RightFoot = new(new(0.14f, 0, -0.2f), Heel: 38, Yaw: 20, Knee: 12),
        };
        // Waist, neck, head and feet stay as in the hit; pelvis, chest and arms carry the movement
        // on past it.
        var through = hit with
        {
            Hips = new(-0.06f, -0.135f, 0.165f),
            Pelvis = new(8, -26, -3),
            Chest = new(17, -27, -5),
            RightArm = new(36, -30, 22, 34, new(Wrist + 10, 0, 0)),
            LeftArm = new(-42, 30, 60, 10, new(-16, 0, 0)),
        };
        var moves = new KeyPoses { Looseness = 0.6f };
        moves.Add(0, stand);
        moves.Add(0.26f, gather);
        // Sinks slightly farther instead of repeating the same pose, so the body doesn't freeze
        // before the blow.
        moves.Add(0.34f, gather with { Hips = new(0.045f, -0.06f, -0.08f) });
        moves.Add(0.44f, hit);
        moves.Add(0.54f, through);
        moves.Add(0.7f, through with { Hips = new(-0.05f, -0.12f, 0.15f) });
        moves.Add(1.15f, stand);
        // The sound comes at 0.34 s, when the wind-up ends. The hit at 0.4 s falls within the
        // swing, 0.04 s before the key of the hit pose.
        return BodyClip.Record(1.2f, WrapMode.Once, moves.At).Call(ClipEvents.Sound(0.34f, "Fight/Blade")).Call(ClipEvents.Hit(0.4f)).ToClip();
    }
}
