/*
 * Combines two movements: slow key poses that shift the weight, and a breath that Stand.Breathe
 * applies to each sampled pose.
 */
using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>The idle animation: breathing, a shift of weight from one leg to the other, a look around.</summary>
public sealed class Idle : Recipe<AnimationClip>
{
    /// <summary>
    /// Duration of the loop in seconds. A whole multiple of Breath, as 9 is of 3, lets the
    /// breathing close at the end of the loop too.
    /// </summary>
    public float Length = 9;

    /// <summary>Duration of a breath in seconds.</summary>
    public float Breath = 3;

    protected override AnimationClip Build(RecipeContext context)
    {
        var right = Stand.AtEase;
        var left = right with
        {
            Hips = new(-0.05f, -0.022f, 0),
            Pelvis = new(1, 4, -5),
            Waist = new(1, -2, 3.5f),
            Chest = new(-1, -2, 3),
            Neck = new(2, 4, 0),
            Head = new(-3, 9, -2),
            LeftArm = right.LeftArm with { Swing = -2, Spread = 7 },
            RightArm = right.RightArm with { Swing = 4, Elbow = 20 },
        };
        var look = right with { Neck = new(1, -8, 0), Head = new(-1, -14, 1.5f), Chest = new(-1, -2, -1) };
        var moves = new KeyPoses(repeats: true) { Looseness = 2 };
        moves.Add(0, right);
        moves.Add(Length * 0.2f, look);
        moves.Add(Length * 0.38f, right);
        moves.Add(Length * 0.52f, left);
        moves.Add(Length * 0.82f, left with { Head = new(-2, -3, -1), Neck = new(2, -1, 0) });
        // The last key sets the period of the repeating KeyPoses, and having the first pose again
        // here avoids a jump.
        moves.Add(Length, right);
        // The formula turns a wave value of 1 into 0, and -1 into 1.
        return BodyClip.Record(Length, WrapMode.Loop, time => Stand.Breathe(moves.At(time), 0.5f - (0.5f * Cycle.Wave(time / Breath)))).ToClip();
    }
}
