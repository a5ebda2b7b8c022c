using Engine.Animation;
using static Recipes.Creatures.Hulk;

namespace Recipes.Creatures;

/// <summary>The animations of a <see cref="Hulk"/>: slow and heavy.</summary>
public sealed class HulkMoves : Recipe<AnimationClip>
{
    public CreatureMove Move;

    protected override AnimationClip Build(RecipeContext context) => (Move switch
    {
        CreatureMove.Idle => new Motion(5, Idle) { Repeats = true },
        CreatureMove.Walk => new Motion(2.2f, static (pose, time) => Plod(pose, time / 2.2f, 0.7f, 0.9f * 2.2f * 0.7f, 0.2f, 1)) { Repeats = true, Speed = 0.9f, Events = ClipEvents.HeavySteps(2.2f) },
        CreatureMove.Run => new Motion(0.95f, static (pose, time) => Plod(pose, time / 0.95f, 0.5f, 3.2f * 0.95f * 0.5f, 0.3f, 1.9f)) { Repeats = true, Speed = 3.2f, Events = ClipEvents.HeavySteps(0.95f) },
        CreatureMove.Attack => new Motion(2.1f, Slam) { Events = [ClipEvents.Sound(0.08f, "Creatures/Hulk"), ClipEvents.Sound(0.78f, "Fight/Fist"), ClipEvents.Hit(1.04f)] },
        CreatureMove.Hit => new Motion(0.6f, Flinch) { Events = [ClipEvents.Sound(0, "Creatures/HulkHurt")] },
        CreatureMove.Die => new Motion(2, Fall) { Events = [ClipEvents.Sound(0.05f, "Creatures/Fall"), ClipEvents.Sound(1.32f, "Fight/Ground")] },
        CreatureMove.Born => new Motion(2, Rise) { Events = [ClipEvents.Sound(0, "Creatures/Born")] },
        _ => throw new RecipeException($"it has no {Move}."),
    }).Record(Skeleton, $"hulk_{Move.ToString().ToLowerInvariant()}");

    private static void Idle(RigPose pose, float time)
    {
        float breath = Cycle.Wave(time / 2.5f), look = MathF.Sin(time / 5 * MathF.Tau);
        pose.Move(Body, 0.05f * look, -0.04f + (0.02f * breath), 0).Turn(Chest, 2 * breath, 3 * look, -2 * look).Turn(Head, 3 - (2 * breath), 16 * MathF.Sin((time / 5 * MathF.Tau) + 0.6f), 5 * look);
        Stand(pose, static _ => default);
    }

    /// <summary>The walk and run cycles: fists and feet in turn, with the whole body rolling over them.</summary>
    /// <remarks>For stance, length and lift, see <see cref="FootPath.At"/>.</remarks>
    /// <param name="share">The phase of the cycle.</param>
    /// <param name="effort">How strongly the body moves: 1 for walking.</param>
    private static void Plod(RigPose pose, float share, float stance, float length, float lift, float effort)
    {
        pose.Move(Body, 0.07f * Cycle.Wave(share, 0.3f), -0.06f + (0.04f * effort * Cycle.Wave(share * 2, 0.35f)), 0).Turn(Body, 3 * effort * Cycle.Wave(share * 2, 0.1f), 0, 4 * Cycle.Wave(share, 0.3f));
        pose.Turn(Hips, 0, 7 * Cycle.Wave(share, 0.55f), 0).Turn(Chest, 4, -9 * Cycle.Wave(share, 0.05f), -3 * Cycle.Wave(share, 0.35f)).Turn(Head, -2 - (3 * effort * Cycle.Wave(share * 2, 0.25f)), 7 * Cycle.Wave(share, 0.1f));
        Stand(pose, limb => FootPath.At(share + limb switch { 0 => 0, 1 => 0.5f, 2 => 0.62f, _ => 0.12f }, stance, length, lift));
    }

    /// <summary>The attack: stands up on its hind legs, slowly enough for players to run away, and comes down with both fists.</summary>
    private static void Slam(RigPose pose, float time)
    {
        float up = Cycle.Rise(time, 0, 0.8f) * (1 - Cycle.Rise(time, 0.88f, 1.02f)), down = Cycle.Rise(time, 0.92f, 1.04f) * (1 - Cycle.Rise(time, 1.35f, 2.05f)), shake = MathF.Sin(time * 50) * Cycle.Bump(time, 1, 1.3f);
        pose.Move(Body, 0, (0.42f * up) - (0.3f * down) + (0.02f * shake), (-0.16f * up) + (0.14f * down)).Turn(Body, (-40 * up) + (12 * down));
        pose.Turn(Chest, (-16 * up) + (14 * down)).Turn(Head, (26 * up) - (16 * down), 3 * shake);
        Stand(pose, limb => limb < 2 ? (new Vector3(limb == 0 ? 0.3f : -0.3f, 3, -0.5f) * up) + (new Vector3(limb == 0 ? 0.3f : -0.3f, -0.06f, 0.5f) * down) : default);
    }

    /// <summary>The reaction to a hit: hardly more than a turn of the head.</summary>
    private static void Flinch(RigPose pose, float time)
    {
        float struck = Cycle.Rise(time, 0, 0.08f) * (1 - Cycle.Rise(time, 0.14f, 0.6f));
        pose.Move(Body, 0, -0.08f * struck, -0.08f * struck).Turn(Body, -3 * struck, 0, 5 * struck).Turn(Chest, -4 * struck, 8 * struck).Turn(Head, 10 * struck, 22 * struck, 10 * struck);
        Stand(pose, static _ => default);
    }

    /// <summary>The defeat: goes down on its elbows, holds itself for a moment, and collapses.</summary>
    private static void Fall(RigPose pose, float time)
    {
        float first = Cycle.Rise(time, 0.1f, 0.55f), last = Cycle.Rise(time, 0.95f, 1.35f), bounce = Cycle.Bump(time, 1.3f, 1.6f);
        pose.Move(Body, 0.1f * last, (-0.36f * first) - (0.4f * last) + (0.03f * bounce), 0.16f * first).Turn(Body, (12 * first) - (6 * last), 0, -14 * last);
        pose.Turn(Chest, 8 * first).Turn(Head, (-22 * Cycle.Bump(time, 0.3f, 1.2f)) + (24 * last), 14 * last, -10 * last);
        Stand(pose, limb => limb < 2 ? new Vector3((limb == 0 ? -0.2f : 0.2f) * last, 0, (0.2f * first) + (0.25f * last)) : new Vector3((limb == 2 ? -0.12f : 0.12f) * last, 0, -0.25f * last));
    }

    /// <summary>The spawn animation: a hill rises, and then lifts its head.</summary>
    private static void Rise(RigPose pose, float time)
    {
        float up = Cycle.Rise(time, 0, 1.3f), look = Cycle.Rise(time, 1, 1.6f);
        pose.Scale = new Vector3(Mathx.Lerp(1.25f, 1, up), Mathx.Lerp(0.05f, 1, up), Mathx.Lerp(1.25f, 1, up));
        pose.Move(Body, 0, -0.75f * (1 - up), 0).Turn(Head, 38 * (1 - look)).Turn(Chest, 10 * (1 - look));
        Stand(pose, _ => new Vector3(0, 0.2f * (1 - up), 0.3f * (1 - up)));
    }

    /// <summary>Sets fists and feet to their rest position plus an offset.</summary>
    /// <param name="further">Returns the offset: 0 is the left fist, 1 the right fist, 2 the left foot, 3 the right foot.</param>
    private static void Stand(RigPose pose, Func<int, Vector3> further)
    {
        for (int limb = 0; limb < 4; limb++)
        {
            bool left = limb % 2 == 0;
            string Of(string name) => left ? Rig.Left(name) : Rig.Right(name);
            var (upper, lower, end) = limb < 2 ? (Of(Arm), Of(Elbow), Of(Fist)) : (Of(Thigh), Of(Knee), Of(Foot));
            pose.Reach(upper, lower, end, Skeleton.PlaceOf(end) + further(limb), new Vector3(left ? -0.8f : 0.8f, 0, limb < 2 ? -1 : 1));
        }
    }
}
