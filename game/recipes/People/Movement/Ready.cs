/*
 * Builds a looping idle movement around Stance, a fixed pose that Sweep also starts from and
 * returns to, so a change to it alters both clips.
 */
using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>The combat stance: low, one shoulder ahead, the weapon in front of the body.</summary>
public sealed class Ready : Recipe<AnimationClip>
{
    internal static BodyPose Stance { get; } = Stand.AtEase with
    {
        Hips = new(0.01f, -0.1f, -0.01f),
        Pelvis = new(4, 26, 0),
        Waist = new(4, -2, 0),
        Chest = new(5, -4, 0),
        Neck = new(-5, -9, 0),
        Head = new(-5, -11, 0),
        RightArm = new(24, 16, 72, 6, new(14, 0, 0)),
        LeftArm = new(34, 22, 68, 14, new(-6, 0, 0)),
        LeftFoot = new(new(-0.13f, 0, 0.24f), Yaw: 2, Knee: 8),
        RightFoot = new(new(0.16f, 0, -0.2f), Heel: 8, Yaw: 42, Knee: 30),
    };

    protected override AnimationClip Build(RecipeContext context) => BodyClip.Record(2.4f, WrapMode.Loop, static time =>
    {
        // The loop closes because 2.4 s hold whole cycles: one of sway and two of bob.
        float sway = Cycle.Wave(time / 2.4f), bob = Cycle.Wave(time / 1.2f);
        // The breath follows bob, so the chest fills as the hips rise. Hips and RightArm are
        // computed from Stance and replace what Breathe set for them, while trunk, head and left
        // arm keep the breathing.
        return Stand.Breathe(Stance, 0.5f + (0.5f * bob)) with
        {
            Hips = Stance.Hips + new Vector3(0.014f * sway, 0.012f * bob, 0.012f * sway),
            RightArm = Stance.RightArm with { Swing = Stance.RightArm.Swing + (3 * Cycle.Wave(time / 1.2f, 0.2f)), Elbow = Stance.RightArm.Elbow + (3 * sway) },
        };
    }).ToClip();
}
