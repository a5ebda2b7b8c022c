using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>A defeated swimmer drifting on the back. The water's surface is 0.4 m above the character's origin, as in <see cref="Swim"/>.</summary>
public sealed class Drift : Recipe<AnimationClip>
{
    private const float Seconds = 4;

    protected override AnimationClip Build(RecipeContext context) => BodyClip.Record(Seconds, WrapMode.Loop, static time => Float(time / Seconds)).ToClip();

    private static BodyPose Float(float share)
    {
        float bob = 0.02f * Cycle.Wave(share);
        return new BodyPose
        {
            Hips = new(0, -0.62f + bob, -0.1f),
            Pelvis = new(-82, 0, 3 * Cycle.Wave(share, 0.3f)),
            Chest = new(-4, 0, 0),
            Neck = new(4, 0, 0),
            Head = new(4, 12, 0),
            LeftArm = new(-4, 68, 24, 10),
            RightArm = new(2, 54, 34, 10),
            LeftFoot = new(new(-0.17f, 0.2f + bob, 0.78f), Heel: -60, Yaw: 16, Knee: 10),
            RightFoot = new(new(0.13f, 0.16f + bob, 0.74f), Heel: -58, Yaw: 20, Knee: 14),
        };
    }
}
