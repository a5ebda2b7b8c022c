/*
 * Computes a looping seated pose from two waves, without key poses, where Leap sets the loop's
 * length and also chooses between a gallop and a calm seat.
 */
using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>Riding, with the reins in both hands. The hips stay near their rest position.</summary>
public sealed class Ride : Recipe<AnimationClip>
{
    /// <summary>Duration of a stride in gallop, in seconds; 0 while the horse stands.</summary>
    public float Leap;

    protected override AnimationClip Build(RecipeContext context)
    {
        // A Leap of zero or less gives a loop of 3 s with 12% of the movement: the factor of the
        // hips' rise drops from 0.03 to 0.0036.
        float length = Leap > 0 ? Leap : 3, effort = Leap > 0 ? 1 : 0.12f;
        return BodyClip.Record(length, WrapMode.Loop, time =>
        {
            // The second wave is shifted by 0.18 of a cycle, so waist, chest and head don't move
            // in step with the pelvis.
            float beat = Cycle.Wave(time / length), late = Cycle.Wave(time / length, 0.18f);
            // In gallop, the constant tilts of pelvis, waist and chest add up to 24, and neck and
            // head take back 22, which keeps the face nearly level.
            return new BodyPose
            {
                Hips = new(0, 0.03f * effort * beat, 0.02f * effort * late),
                Pelvis = new((Leap > 0 ? 14 : 0) + (5 * effort * beat), 0, 0),
                Waist = new((Leap > 0 ? 6 : 2) - (6 * effort * late), 0, 0),
                Chest = new((Leap > 0 ? 4 : 0) - (4 * effort * late), 0, 0),
                Neck = new(Leap > 0 ? -10 : 0, 0, 0),
                Head = new((Leap > 0 ? -12 : -2) + (4 * effort * late), 0, 0),
                LeftArm = new(34 + (7 * effort * late), 10, 58 - (8 * effort * beat), 20, new(-6, 0, 0)),
                RightArm = new(32 + (7 * effort * late), 10, 60 - (8 * effort * beat), 20, new(-6, 0, 0)),
                LeftFoot = new(new(-0.34f, 0.28f, Leap > 0 ? 0.02f : 0.12f), Heel: -14, Yaw: 14, Knee: 42),
                RightFoot = new(new(0.34f, 0.28f, Leap > 0 ? 0.02f : 0.12f), Heel: -14, Yaw: 14, Knee: 42),
            };
        }).ToClip();
    }
}
