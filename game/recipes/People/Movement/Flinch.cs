/*
 * Snaps from Ready.Stance into a recoil within 0.09 s and takes about 0.4 s to return, as a
 * KeyPoses timeline that is recorded once.
 */
using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>The reaction to a hit: the chest gives way, the arms fly up, half a step back.</summary>
public sealed class Flinch : Recipe<AnimationClip>
{
    protected override AnimationClip Build(RecipeContext context)
    {
        var stand = Ready.Stance;
        var hit = stand with
        {
            Hips = new(0.02f, -0.12f, -0.13f),
            Pelvis = new(10, 20, 4),
            Waist = new(12, 10, 5),
            Chest = new(16, 12, 6),
            Neck = new(10, -4, 6),
            Head = new(12, -2, 10),
            RightArm = new(30, 44, 66, 10),
            LeftArm = new(58, 28, 88, 10),
            RightFoot = new(new(0.17f, 0, -0.32f), Heel: 12, Yaw: 36, Knee: 24),
        };
        // With this factor the chest reaches the hit 0.03 s after the hips and the head 0.048 s
        // after them, so the blow travels upwards.
        var moves = new KeyPoses { Looseness = 0.6f };
        moves.Add(0, stand);
        moves.Add(0.09f, hit);
        moves.Add(0.2f, hit with { Hips = new(0.02f, -0.13f, -0.11f), Head = new(2, -6, 4) });
        moves.Add(0.5f, stand);
        return BodyClip.Record(0.52f, WrapMode.Once, moves.At).Call(ClipEvents.Sound(0.01f, "People/Hurt")).ToClip();
    }
}
