using Engine.Animation;
using static Recipes.Creatures.Slinger;

namespace Recipes.Creatures;

/// <summary>The animations of a <see cref="Slinger"/>: it floats, and throws lumps of earth and mist.</summary>
/// <remarks>In the methods, "time" is in seconds, and "share" is a fraction of the cycle.</remarks>
public sealed class SlingerMoves : Recipe<AnimationClip>
{
    public CreatureMove Move;

    protected override AnimationClip Build(RecipeContext context) => (Move switch
    {
        CreatureMove.Idle => new Motion(4, static (pose, time) => Float(pose, time / 4, 4)) { Repeats = true },
        CreatureMove.Walk => new Motion(2, static (pose, time) => Glide(pose, time / 2, 11)) { Repeats = true, Speed = 1.4f },
        CreatureMove.Run => new Motion(1, static (pose, time) => Glide(pose, time, 32)) { Repeats = true, Speed = 5 },
        CreatureMove.Attack => new Motion(1.2f, Throw) { Events = [ClipEvents.Sound(0.08f, "Creatures/Slinger"), ClipEvents.Sound(0.3f, "Fight/Fist"), ClipEvents.Hit(0.42f)] },
        CreatureMove.Hit => new Motion(0.55f, Flinch) { Events = [ClipEvents.Sound(0, "Creatures/SlingerHurt")] },
        CreatureMove.Die => new Motion(1.5f, Fall) { Events = [ClipEvents.Sound(0.05f, "Creatures/Fall")] },
        CreatureMove.Born => new Motion(1.6f, Rise) { Events = [ClipEvents.Sound(0, "Creatures/Born")] },
        _ => throw new RecipeException($"it has no {Move}."),
    }).Record(Skeleton, $"slinger_{Move.ToString().ToLowerInvariant()}");

    /// <summary>Idle at a fraction of the cycle: floats, and sways by an angle in degrees.</summary>
    private static void Float(RigPose pose, float share, float sway)
    {
        pose.Move(Body, 0.05f * Cycle.Wave(share, 0.25f), 0.07f * Cycle.Wave(share * 2), 0).Turn(Body, 0, 0, sway * Cycle.Wave(share, 0.35f));
        pose.Turn(Chest, 5 + (2 * Cycle.Wave(share * 2, 0.2f)), sway * Cycle.Wave(share), 0).Turn(Head, 4, 9 * Cycle.Wave(share, 0.1f), -sway * Cycle.Wave(share, 0.5f));
        HoldArms(pose, new Vector3(0, 0.03f * Cycle.Wave(share * 2, 0.3f), 0.05f), new Vector3(0, 0.03f * Cycle.Wave(share * 2, 0.45f), 0.05f));
    }

    /// <summary>Moving at a fraction of the cycle: leans forward by an angle in degrees.</summary>
    private static void Glide(RigPose pose, float share, float lean)
    {
        pose.Move(Body, 0, 0.05f * Cycle.Wave(share), 0).Turn(Body, lean, 0, 4 * Cycle.Wave(share, 0.25f)).Turn(Chest, lean * 0.3f, 5 * Cycle.Wave(share, 0.3f)).Turn(Head, -lean * 1.05f, 0, -3 * Cycle.Wave(share, 0.3f));
        HoldArms(pose, new Vector3(0.05f, 0.1f, -0.012f * lean), new Vector3(0.05f, 0.1f + (0.03f * Cycle.Wave(share, 0.2f)), -0.012f * lean));
    }

    /// <summary>The attack: gathers a lump of earth and mist above its head, and throws it with both arms.</summary>
    private static void Throw(RigPose pose, float time)
    {
        float gather = Cycle.Rise(time, 0, 0.28f) * (1 - Cycle.Rise(time, 0.32f, 0.44f)), thrown = Cycle.Rise(time, 0.32f, 0.45f) * (1 - Cycle.Rise(time, 0.62f, 1.1f)), tremble = MathF.Sin(time * 40) * gather;
        pose.Move(Body, 0, (0.16f * gather) - (0.05f * thrown), (-0.1f * gather) + (0.2f * thrown)).Turn(Body, (-10 * gather) + (16 * thrown));
        pose.Turn(Chest, (-16 * gather) + (24 * thrown), tremble).Turn(Head, (-14 * gather) - (16 * thrown));
        var above = new Vector3(-0.3f, 1.62f, 0.05f);
        var before = new Vector3(-0.18f, 0.55f, 0.75f);
        HoldArms(pose, (above * gather) + (before * thrown) + new Vector3(0, 0, 0.05f), (above * gather) + (before * thrown) + new Vector3(0.01f * tremble, 0, 0.05f));
    }

    private static void Flinch(RigPose pose, float time)
    {
        float struck = Cycle.Rise(time, 0, 0.08f) * (1 - Cycle.Rise(time, 0.14f, 0.55f));
        pose.Move(Body, 0, 0.05f * struck, -0.25f * struck).Turn(Body, 16 * struck, 24 * struck).Turn(Chest, 14 * struck).Turn(Head, -20 * struck, -18 * struck, 16 * struck);
        HoldArms(pose, new Vector3(0.1f, 0.4f, 0.25f) * struck, new Vector3(0.14f, 0.3f, 0.35f) * struck);
    }

    /// <summary>The defeat: turns halfway around while it sinks to the ground.</summary>
    private static void Fall(RigPose pose, float time)
    {
        float up = Cycle.Bump(time, 0, 0.5f), down = Cycle.Rise(time, 0.3f, 1.15f);
        pose.Scale = new Vector3(1 + (0.25f * down), 1 - (0.45f * down), 1 + (0.25f * down));
        pose.Move(Body, 0, (0.14f * up) - (0.82f * down), -0.15f * down).Turn(Body, (-14 * up) + (58 * down), 200 * Cycle.Rise(time, 0.1f, 1.2f), 0);
        pose.Turn(Chest, (-16 * up) + (20 * down)).Turn(Head, (-30 * up) + (26 * down), 0, 18 * down);
        HoldArms(pose, new Vector3(0.2f, 0.7f, 0.1f) * up, new Vector3(0.2f, 0.75f, 0.1f) * up);
    }

    /// <summary>The spawn animation: rises out of the ground, hands first.</summary>
    private static void Rise(RigPose pose, float time)
    {
        float up = Cycle.Rise(time, 0, 1.15f), open = Cycle.Bump(time, 0.7f, 1.6f);
        pose.Scale = new Vector3(Mathx.Lerp(0.5f, 1, up), Mathx.Lerp(0.05f, 1, up), Mathx.Lerp(0.5f, 1, up));
        pose.Move(Body, 0, -1 * (1 - up), 0).Turn(Body, 0, -300 * (1 - up)).Turn(Chest, (24 * (1 - up)) - (12 * open)).Turn(Head, (30 * (1 - up)) - (10 * open));
        var over = new Vector3(-0.2f, 1.5f, 0.1f) * Cycle.Bump(time, -0.5f, 1.1f);
        HoldArms(pose, over + (new Vector3(0.24f, 0.3f, 0.1f) * open), over + (new Vector3(0.24f, 0.3f, 0.1f) * open));
    }

    /// <summary>Sets each hand to its rest position plus an offset, whose x points outwards.</summary>
    private static void HoldArms(RigPose pose, Vector3 left, Vector3 right)
    {
        foreach (bool isLeft in (ReadOnlySpan<bool>)[true, false])
        {
            string Of(string name) => isLeft ? Rig.Left(name) : Rig.Right(name);
            float side = isLeft ? -1 : 1;
            var further = (isLeft ? left : right) * new Vector3(side, 1, 1);
            pose.Reach(Of(Arm), Of(Elbow), Of(Hand), Skeleton.PlaceOf(Of(Hand)) + further, new Vector3(side, -0.2f, -0.6f), new Vector3(-70 * Math.Clamp(further.Y, 0, 1), 0, 0));
        }
    }
}
