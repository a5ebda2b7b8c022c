/*
 * Builds one of two looping clips, chosen by Forward when the recipe is built. Tread and Stroke
 * compute a pose from nothing but the share of the loop that has passed, from 0 to 1, so each has
 * to arrive at its starting pose again. Neither is based on Stand, since the body hangs or lies in
 * the water.
 */
using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>Swimming with the head above the water, whose surface is 0.4 m above the character's origin.</summary>
public sealed class Swim : Recipe<AnimationClip>
{
    /// <summary>Whether to swim forward with breaststrokes, instead of treading water.</summary>
    public bool Forward;

    protected override AnimationClip Build(RecipeContext context) =>
        (Forward ? BodyClip.Record(1.7f, WrapMode.Loop, static time => Stroke(time / 1.7f)) : BodyClip.Record(2, WrapMode.Loop, static time => Tread(time / 2)))
            .Call(ClipEvents.Sound(0.3f, "People/Stroke")).ToClip();

    private static BodyPose Tread(float share)
    {
        // The waves run through one or two whole cycles per loop, which lets the end meet the
        // start.
        float bob = Cycle.Wave(share * 2);
        // The head's joint rests at 1.5 m, so lowering the hips by 1.1 m brings it to about 0.4 m,
        // the height of the surface.
        return new BodyPose
        {
            Hips = new(0, -1.1f + (0.03f * bob), 0),
            Pelvis = new(10, 0, 0),
            Chest = new(4, 4 * Cycle.Wave(share), 0),
            Neck = new(-6, 0, 0),
            Head = new(-10, -3 * Cycle.Wave(share), 0),
            LeftArm = Scull(share),
            RightArm = Scull(share + 0.5f),
            LeftFoot = Kick(-1, share),
            RightFoot = Kick(1, share + 0.5f),
        };

        // The right arm's offset of half a loop becomes a whole cycle when doubled, so both arms
        // move in step.
        static ArmPose Scull(float share) => new(52 + (14 * Cycle.Wave(share * 2)), 46 + (16 * Cycle.Wave(share * 2, 0.25f)), 40, 20, new(0, 0, 24 * Cycle.Wave(share * 2, 0.4f)));

        // The movement ahead and back uses the share undoubled, so here the offset of half a loop
        // makes the legs alternate.
        static FootPose Kick(float side, float share) => new(new Vector3(0.13f * side, -1 + (0.06f * Cycle.Wave(share * 2)), 0.18f * Cycle.Wave(share, 0.2f)), 40, Knee: 10);
    }

    /// <summary>Returns the pose at a phase of the breaststroke: arms reach ahead, sweep out and return; legs fold and push.</summary>
    private static BodyPose Stroke(float share)
    {
        // Both values are 0 at the start and the end of the loop. The legs fold from 0.3 to 0.62
        // and push from 0.64 to 0.8, in half the time.
        float sweep = Cycle.Rise(share, 0.12f, 0.5f) * (1 - Cycle.Rise(share, 0.62f, 0.9f)), fold = Cycle.Rise(share, 0.3f, 0.62f) * (1 - Cycle.Rise(share, 0.64f, 0.8f));
        return new BodyPose
        {
            Hips = new(0, -0.72f + (0.05f * sweep), -0.25f + (0.06f * Cycle.Wave(share, 0.8f))),
            Pelvis = new(70 - (8 * sweep), 0, 0),
            Waist = new(-4, 0, 0),
            Chest = new(-8 - (10 * sweep), 0, 0),
            Neck = new(-26, 0, 0),
            Head = new(-30 + (8 * (1 - sweep)), 0, 0),
            LeftArm = Arm(),
            RightArm = Arm(),
            LeftFoot = Foot(-1),
            RightFoot = Foot(1),
        };

        ArmPose Arm() => new(Mathx.Lerp(158, 62, sweep), Mathx.Lerp(4, 52, Cycle.Bump(share, 0.12f, 0.66f)), 10 + (70 * Cycle.Bump(share, 0.3f, 0.85f)), 10, new(0, 0, 0));

        // Folding brings the foot from 1.16 behind to 0.7 and raises the knee value from 8 to 42;
        // side only mirrors x.
        FootPose Foot(float side) => new(new Vector3((0.1f + (0.2f * Cycle.Bump(share, 0.45f, 0.85f))) * side, 0.08f - (0.06f * fold), -1.16f + (0.46f * fold)), 104 - (40 * fold), Knee: 8 + (34 * fold));
    }
}
