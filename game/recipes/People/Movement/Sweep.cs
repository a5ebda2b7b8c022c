/*
 * Builds a one-shot attack that starts and ends in Ready.Stance, not in the relaxed stand that
 * Strike uses. Pelvis, waist and chest turn from one side to the other, while neck and head turn
 * against them. The sound and hit events are timed to the keys and have to move with them.
 */
using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>A horizontal attack from left to right. It can follow a <see cref="Strike"/>, which ends on the left.</summary>
public sealed class Sweep : Recipe<AnimationClip>
{
    protected override AnimationClip Build(RecipeContext context)
    {
        var stand = Ready.Stance;
        // Neither this pose nor the later ones set LeftFoot, so that foot stays planted where
        // Stance puts it.
        var gather = stand with
        {
            Hips = new(-0.05f, -0.13f, 0.04f),
            Pelvis = new(6, -24, -2),
            Waist = new(6, -16, -2),
            Chest = new(8, -26, -4),
            Neck = new(-8, 24, 0),
            Head = new(-8, 26, 0),
            RightArm = new(62, -34, 78, 40, new(10, 0, 0)),
            LeftArm = new(-20, 30, 40, 10),
            RightFoot = new(new(0.14f, 0, -0.16f), Heel: 30, Yaw: 16, Knee: 8),
        };
        // The turn (y) of pelvis, waist and chest goes from -66 to 42 in sum, that of neck and
        // head from 50 to -34, so the face only turns from about -16 to 8.
        var hit = gather with
        {
            Hips = new(0.03f, -0.14f, 0.08f),
            Pelvis = new(5, 16, 2),
            Waist = new(4, 12, 2),
            Chest = new(4, 14, 3),
            Neck = new(-6, -16, 0),
            Head = new(-6, -18, 0),
            RightArm = new(74, 34, 10, -30, new(52, 0, 0)),
            LeftArm = new(-30, 46, 30, 10),
            RightFoot = new(new(0.16f, 0, -0.2f), Heel: 6, Yaw: 40, Knee: 26),
        };
        var through = hit with { Pelvis = new(3, 34, 3), Chest = new(-2, 30, 4), Neck = new(-2, -28, 0), Head = new(-3, -28, 0), RightArm = new(34, 96, 16, -20, new(40, 0, 0)) };
        var moves = new KeyPoses { Looseness = 0.5f };
        moves.Add(0, stand);
        moves.Add(0.2f, gather);
        moves.Add(0.27f, gather with { Chest = new(8, -29, -4) });
        moves.Add(0.37f, hit);
        moves.Add(0.46f, through);
        moves.Add(0.62f, through with { Hips = new(0.03f, -0.12f, 0.04f) });
        moves.Add(1, stand);
        // The hit comes 0.03 s before the key of the hit pose at 0.37 s, while the weapon is still
        // moving towards it.
        return BodyClip.Record(1.05f, WrapMode.Once, moves.At).Call(ClipEvents.Sound(0.27f, "Fight/Blade")).Call(ClipEvents.Hit(0.34f)).ToClip();
    }
}
