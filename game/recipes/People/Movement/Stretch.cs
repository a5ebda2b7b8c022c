/*
 * Builds a one-shot clip that leads from Stand.AtEase through a crouch, a tall stretch and a side
 * bend back to the same pose, without added breathing.
 */
using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>Stretching: both arms up, on the toes, with a bend to the side, and down again.</summary>
public sealed class Stretch : Recipe<AnimationClip>
{
    protected override AnimationClip Build(RecipeContext context)
    {
        var stand = Stand.AtEase;
        // Dipping the hips by 0.03 first makes the rise to the tall pose longer: 0.078 instead of
        // 0.048 from standing.
        var gather = stand with
        {
            Hips = stand.Hips + new Vector3(0, -0.03f, 0),
            Waist = new(6, 0, 0),
            Chest = new(7, 0, 0),
            Head = new(8, 0, 0),
            LeftArm = new(22, 14, 80, -20),
            RightArm = new(22, 14, 80, -20),
        };
        // Hips is set outright here, not added to the standing value: 0.03 instead of -0.018. The
        // raised heels go with this lift.
        var tall = stand with
        {
            Hips = new(0, 0.03f, 0.02f),
            // Leaning back any farther would push hips and satchel through the cloak.
            Waist = new(-2, 2, 0),
            Chest = new(-5, 2, 0),
            Neck = new(-9, 0, 0),
            Head = new(-15, 0, 3),
            LeftArm = new(168, 20, 24, 0),
            RightArm = new(173, 16, 18, 0),
            LeftFoot = stand.LeftFoot with { Heel = 16 },
            RightFoot = stand.RightFoot with { Heel = 18 },
        };
        var moves = new KeyPoses { Looseness = 1.6f };
        moves.Add(0, stand);
        moves.Add(0.6f, gather);
        moves.Add(1.5f, tall);
        // Only waist and chest differ from the tall pose, so arms and heels stay up during the
        // bend.
        moves.Add(2.2f, tall with { Waist = new(-2, -4, 3), Chest = new(-5, -4, 4) });
        moves.Add(3, stand with { Chest = new(4, 0, 0), Head = new(3, 0, 0), LeftArm = new(-6, 22, 20), RightArm = new(-6, 22, 20) });
        // The standing pose is reached 0.2 s before the clip ends.
        moves.Add(3.7f, stand);
        return BodyClip.Record(3.9f, WrapMode.Once, moves.At).ToClip();
    }
}
