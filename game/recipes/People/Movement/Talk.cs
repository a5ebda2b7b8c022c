/*
 * Builds a looping clip from key poses, in which first one hand and then both make a gesture with
 * a near-neutral pose between them, and lays breathing over the result.
 */
using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>The dialogue animation: gestures of the hands, with a nod and a tilt of the head.</summary>
public sealed class Talk : Recipe<AnimationClip>
{
    protected override AnimationClip Build(RecipeContext context)
    {
        var stand = Stand.AtEase;
        var open = stand with
        {
            Chest = new(1, -4, -1),
            Head = new(2, 4, 3),
            RightArm = new(24, 16, 72, -18, new(-12, 0, 0)),
            LeftArm = stand.LeftArm with { Elbow = 24, Swing = 6 },
        };
        var both = stand with
        {
            Hips = stand.Hips + new Vector3(-0.02f, 0, 0.01f),
            Chest = new(-2, 3, 1),
            Head = new(-6, -5, -4),
            RightArm = new(28, 24, 82, -34, new(-18, 0, 0)),
            LeftArm = new(26, 22, 78, -34, new(-18, 0, 0)),
        };
        var moves = new KeyPoses(repeats: true) { Looseness = 1.3f };
        moves.Add(0, stand);
        moves.Add(0.5f, open);
        // The head's tilt goes from 2 to 7 here and to -2 at the next key, which makes the nod
        // accompany the movement of the hand.
        moves.Add(0.78f, open with { RightArm = new(28, 10, 60, -4, new(8, 0, 0)), Head = new(7, 2, 2) });
        moves.Add(1.1f, open with { Head = new(-2, 0, 0) });
        moves.Add(1.8f, stand with { Head = new(3, -6, 2) });
        moves.Add(2.4f, both);
        moves.Add(2.75f, both with { Head = new(2, 3, -2), Chest = new(1, 0, 0) });
        moves.Add(3.3f, both with { RightArm = new(20, 16, 58, -14), LeftArm = new(18, 14, 54, -14) });
        // Repeats the first pose exactly at the clip's length, so that the loop has no jump.
        moves.Add(4.2f, stand);
        // The 4.2 s hold two breaths of 2.1 s, so the breathing closes with the loop. Another
        // length needs a new time for the last key and a new divisor here.
        return BodyClip.Record(4.2f, WrapMode.Loop, time => Stand.Breathe(moves.At(time), 0.5f - (0.5f * Cycle.Wave(time / 2.1f)))).ToClip();
    }
}
