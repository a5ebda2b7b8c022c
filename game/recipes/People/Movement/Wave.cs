/*
 * Builds a one-shot clip in two layers. Key poses raise, hold and lower the arm, and sines added
 * at each sampled time do the actual waving. Times determines how long the arm stays up, and so
 * the length of the clip.
 */
using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>Waving with the right hand, for the upper body.</summary>
public sealed class Wave : Recipe<AnimationClip>
{
    /// <summary>Number of times the hand moves back and forth.</summary>
    public int Times = 3;

    protected override AnimationClip Build(RecipeContext context)
    {
        const float up = 0.42f, beat = 0.34f;
        // With 3 waves, the arm starts to sink at 0.42 + 3 * 0.34 = 1.44 s and the clip lasts 1.94
        // s.
        float down = up + (Times * beat), length = down + 0.5f;
        var stand = Stand.AtEase;
        var raised = stand with
        {
            Hips = stand.Hips + new Vector3(-0.015f, 0.004f, 0),
            Chest = new(-3, -5, 4),
            Waist = new(0, -2, 3),
            Head = new(-4, 4, -5),
            RightArm = new(28, 98, 62, -78, new(0, 0, 0)),
            LeftArm = stand.LeftArm with { Spread = 12, Swing = -4 },
        };
        var moves = new KeyPoses { Looseness = 1.2f };
        moves.Add(0, stand);
        moves.Add(0.12f, stand with { RightArm = stand.RightArm with { Swing = -6, Elbow = 22 }, Chest = new(1, 3, -2) });
        moves.Add(up, raised);
        moves.Add(down, raised);
        moves.Add(length, stand);
        return BodyClip.Record(length, WrapMode.Once, time =>
        {
            var pose = moves.At(time);
            // Fades the waving in from 0.3 to 0.47 s and out from 0.05 s before the arm sinks to
            // 0.15 s after, so that it blends with both movements.
            float strength = Cycle.Rise(time, up - 0.12f, up + 0.05f) * (1 - Cycle.Rise(time, down - 0.05f, down + 0.15f));
            // A wave is one full turn of the sine, which is zero when the arm is up. The second
            // sine trails by 0.05 s, so the hand drags behind the forearm.
            float swing = MathF.Sin((time - up) / beat * MathF.Tau) * strength, late = MathF.Sin((time - up - 0.05f) / beat * MathF.Tau) * strength;
            // Elbow and chest are added to the key pose, but Hand replaces its value.
            return pose with
            {
                RightArm = pose.RightArm with { Elbow = pose.RightArm.Elbow + (25 * swing), Hand = new(16 * late, 0, 0) },
                Chest = pose.Chest + new Vector3(0, 0, 0.8f * swing),
            };
        }).ToClip();
    }
}
