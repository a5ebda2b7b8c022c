/*
 * Uses one set of poses for both directions: if Back is true, Build goes through them in reverse,
 * from held by way of over and reach to stand, with other times and events.
 */
using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>Takes a weapon from the back, or returns it there if <see cref="Back"/> is true. For the upper body.</summary>
public sealed class Draw : Recipe<AnimationClip>
{
    public bool Back;

    protected override AnimationClip Build(RecipeContext context)
    {
        var stand = Stand.AtEase;
        var reach = stand with
        {
            Waist = new(-2, 6, 2),
            Chest = new(-4, 10, 5),
            Neck = new(4, -4, -4),
            Head = new(2, -8, -6),
            RightArm = new(150, 26, 128, -14, new(-20, 0, 0)),
            LeftArm = stand.LeftArm with { Spread = 16, Swing = -8 },
        };
        var over = stand with { Chest = new(-2, -4, 0), Head = new(-2, 2, 0), RightArm = new(112, 22, 50, 0, new(30, 0, 0)) };
        var held = stand with { RightArm = new(16, 14, 48, 8, new(12, 0, 0)) };
        var moves = new KeyPoses { Looseness = 0.8f };
        moves.Add(0, Back ? held : stand);
        moves.Add(Back ? 0.2f : 0.26f, Back ? over : reach);
        // Together with a neighbouring key, this holds the reach pose for a moment, from 0.26 to
        // 0.33 or from 0.42 to 0.5.
        moves.Add(Back ? 0.42f : 0.33f, reach);
        moves.Add(Back ? 0.5f : 0.52f, Back ? reach : over);
        moves.Add(0.85f, Back ? stand : held);
        // The first event comes 0.04 s after the reach pose begins, because the arms lag by 0.05 *
        // 0.8 s: 0.3 instead of 0.26, or 0.46 instead of 0.42.
        return BodyClip.Record(0.9f, WrapMode.Once, moves.At).Call(Back ? ClipEvents.Sheathe(0.46f) : ClipEvents.Draw(0.3f))
            .Call(Back ? ClipEvents.Sound(0.42f, "People/Sheathe") : ClipEvents.Sound(0.26f, "People/Draw")).ToClip();
    }
}
