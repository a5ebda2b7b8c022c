using Engine.Animation;
using static Recipes.Creatures.Wings;

namespace Recipes.Creatures;

/// <summary>The animations of the wings with which players fly.</summary>
public enum WingMove
{
    Folded,
    Hover,
    Glide,
    Rise,
    Sink,
    Dive,
}

/// <summary>The animations of <see cref="Wings"/>.</summary>
public sealed class WingMoves : Recipe<AnimationClip>
{
    public WingMove Move;

    protected override AnimationClip Build(RecipeContext context) => (Move switch
    {
        WingMove.Folded => new Motion(3, Fold) { Repeats = true },
        WingMove.Hover => new Motion(0.9f, static (pose, time) => Beat(pose, time / 0.9f, 34)) { Repeats = true },
        WingMove.Glide => new Motion(2, static (pose, time) => Hold(pose, 4 + (2 * Cycle.Wave(time / 2)), 4, -3 + (2 * Cycle.Wave(time / 2, 0.2f)), -4)) { Repeats = true },
        WingMove.Rise => new Motion(1.2f, static (pose, time) => Beat(pose, time / 1.2f, 22)) { Repeats = true },
        WingMove.Sink => new Motion(2, static (pose, time) => Hold(pose, 8, 16 + Cycle.Wave(time / 2), -6, 10)) { Repeats = true },
        _ => new Motion(0.8f, static (pose, time) => Hold(pose, -34 + Cycle.Wave(time / 0.8f), 12, 44, 20)) { Repeats = true },
    }).Record(Skeleton, $"wings_{Move.ToString().ToLowerInvariant()}");

    /// <summary>The folded wings: smaller, with the tips down, and almost still.</summary>
    private static void Fold(RigPose pose, float time)
    {
        pose.Scale = new Vector3(0.66f);
        Hold(pose, 14, 52, -98 + Cycle.Wave(time / 3), 0);
    }

    private static void Beat(RigPose pose, float share, float width) =>
        Hold(pose, 6, width * Cycle.Wave(share), -4, width * 0.8f * Cycle.Wave(share, 0.18f));

    /// <summary>Rotates both wings symmetrically: up and back at the shoulder, then further up and back at the wrist, in degrees.</summary>
    private static void Hold(RigPose pose, float up, float back, float wristUp, float wristBack)
    {
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            string Of(string name) => side < 0 ? Rig.Left(name) : Rig.Right(name);
            pose.Turn(Of(Shoulder), 0, back * side, up * side).Turn(Of(Wrist), 0, wristBack * side, wristUp * side);
        }
    }
}
