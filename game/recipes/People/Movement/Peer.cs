/*
 * Builds a one-shot clip from timed key poses that start and end in Stand.AtEase, and lays
 * Stand.Breathe over the pose read at each time.
 */
using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>A hand over the eyes and a long look into the distance, from one side to the other.</summary>
public sealed class Peer : Recipe<AnimationClip>
{
    protected override AnimationClip Build(RecipeContext context)
    {
        var stand = Stand.AtEase;
        var left = stand with
        {
            Hips = stand.Hips + new Vector3(0, 0.006f, 0.03f),
            Waist = new(3, -6, 0),
            Chest = new(2, -10, 2),
            Neck = new(4, -8, 0),
            Head = new(-2, -16, 2),
            RightArm = new(66, 34, 128, -62, new(-14, 0, 0)),
            LeftArm = stand.LeftArm with { Swing = -8, Spread = 13 },
        };
        // Copies left, so the raised arm and the hips stay put while the turn (y) of waist, chest,
        // neck and head goes from -40 to 47 in sum.
        var right = left with { Waist = new(3, 8, 0), Chest = new(2, 13, -1), Neck = new(4, 8, 0), Head = new(-3, 18, -2) };
        var moves = new KeyPoses { Looseness = 1.5f };
        moves.Add(0, stand);
        // Adding the same pose twice holds the gaze, here from 0.7 to 1.5 s and on the other side
        // from 2.7 to 3.5 s.
        moves.Add(0.7f, left);
        moves.Add(1.5f, left);
        moves.Add(2.7f, right);
        moves.Add(3.5f, right);
        moves.Add(4.3f, stand);
        return BodyClip.Record(4.5f, WrapMode.Once, time => Stand.Breathe(moves.At(time), 0.5f - (0.5f * Cycle.Wave(time / 2.25f)))).ToClip();
    }
}
