using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>The pose in the air: falling, hanging below a pair of wings, or gliding.</summary>
public sealed class Airborne : Recipe<AnimationClip>
{
    /// <summary>Forward lean of the body, in degrees: 0 upright, 80 horizontal.</summary>
    public float Lean;

    /// <summary>Spread of the arms: 0 along the body, 1 like wings.</summary>
    public float Spread = 0.6f;

    /// <summary>Amplitude with which the air shakes arms and chest, in degrees.</summary>
    public float Flutter = 1;

    protected override AnimationClip Build(RecipeContext context)
    {
        float flat = Lean / 80;
        var (sin, cos) = MathF.SinCos(Lean * Mathx.DegreesToRadians);
        return BodyClip.Record(1.6f, WrapMode.Loop, time =>
        {
            float slow = Cycle.Wave(time / 1.6f), quick = Cycle.Wave(time / 0.4f) * Flutter;
            return new BodyPose
            {
                Hips = new(0, 0.03f * slow, 0),
                Pelvis = new(Lean, 0, 3 * slow),
                Waist = new(-4 * flat, 0, -2 * slow),
                Chest = new((-10 * flat) + quick, 0, -2 * slow),
                Neck = new(-24 * flat, 0, 0),
                Head = new((-34 * flat) - (0.5f * quick), 0, 0),
                LeftArm = Arm(slow, quick),
                RightArm = Arm(-slow, -quick),
                LeftFoot = Foot(-1, slow),
                RightFoot = Foot(1, -slow),
            };
        }).ToClip();

        ArmPose Arm(float slow, float quick) => new(Mathx.Lerp(-16, 12, Spread), Mathx.Lerp(14, 92, Spread) + (3 * slow) + quick, 10 + (12 * Spread), 0, new(6 * slow, 0, 0));

        // Returns the pose of a foot that trails behind the hips. "slow" is its sway, from -1 to 1.
        FootPose Foot(float side, float slow)
        {
            float length = Mathx.Lerp(0.72f, 0.97f, Math.Min(flat * 1.6f, 1));
            return new FootPose(new Vector3(0.1f * side, 0.86f - (length * cos) + (0.04f * slow), -(length * sin) - (0.12f * (1 - flat) * (side > 0 ? 1.6f : 0.4f)) + (0.03f * slow)), Math.Min(30 + Lean, 110), Knee: 4);
        }
    }
}
