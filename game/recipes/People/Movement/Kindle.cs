/*
 * Plays a reach overhead once, from Stand.AtEase and back to it, sampled from KeyPoses and without
 * any clip events.
 */
using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>Lights a lamp: reaches up to it with the right hand, and watches the flame. For the upper body.</summary>
public sealed class Kindle : Recipe<AnimationClip>
{
    protected override AnimationClip Build(RecipeContext context)
    {
        var stand = Stand.AtEase;
        var up = stand with
        {
            Hips = stand.Hips + new Vector3(0, 0.015f, 0.02f),
            Waist = new(-4, 4, -2),
            Chest = new(-8, 10, -5),
            Neck = new(-10, -4, 0),
            Head = new(-16, -6, 0),
            RightArm = new(148, 10, 16, 0, new(-10, 0, 0)),
            LeftArm = stand.LeftArm with { Spread = 14, Swing = -10 },
        };
        var moves = new KeyPoses { Looseness = 0.8f };
        moves.Add(0, stand);
        // A short preparation: the chest nods 3° forward and the elbow bends to 70° before the arm
        // goes up.
        moves.Add(0.14f, stand with { Chest = new(3, 0, 0), RightArm = stand.RightArm with { Swing = 20, Elbow = 70 } });
        moves.Add(0.55f, up);
        moves.Add(0.72f, up with { RightArm = new(152, 10, 10, 0, new(14, 0, 0)) });
        // Starts from up again, not from the key before: the arm already comes down while the head
        // stays tilted back by 14°.
        moves.Add(1.05f, up with { RightArm = new(120, 16, 50, 0, new(0, 0, 0)), Head = new(-14, -2, 0) });
        moves.Add(1.55f, stand);
        return BodyClip.Record(1.6f, WrapMode.Once, moves.At).ToClip();
    }
}
