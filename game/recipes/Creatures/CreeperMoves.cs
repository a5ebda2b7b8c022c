using Engine.Animation;
using static Recipes.Creatures.Creeper;

namespace Recipes.Creatures;

/// <summary>The animations of a <see cref="Creeper"/>: low and soft, then sudden. Times are in seconds from the start of a clip.</summary>
public sealed class CreeperMoves : Recipe<AnimationClip>
{
    public CreatureMove Move;

    protected override AnimationClip Build(RecipeContext context) => (Move switch
    {
        CreatureMove.Idle => new Motion(4, Idle) { Repeats = true },
        CreatureMove.Walk => new Motion(1.2f, Creep) { Repeats = true, Speed = 1.1f },
        CreatureMove.Run => new Motion(0.5f, Bound) { Repeats = true, Speed = 6 },
        CreatureMove.Attack => new Motion(1, Claw) { Events = [ClipEvents.Sound(0.3f, "Fight/Blade"), ClipEvents.Hit(0.4f)] },
        CreatureMove.Leap => new Motion(1.1f, Leap) { Events = [ClipEvents.Sound(0.08f, "Creatures/Creeper"), ClipEvents.Hit(0.5f)] },
        CreatureMove.Hit => new Motion(0.5f, Flinch) { Events = [ClipEvents.Sound(0, "Creatures/CreeperHurt")] },
        CreatureMove.Die => new Motion(1.3f, Fall) { Events = [ClipEvents.Sound(0.05f, "Creatures/Fall")] },
        _ => new Motion(1.4f, Rise) { Events = [ClipEvents.Sound(0, "Creatures/Born")] },
    }).Record(Skeleton, $"creeper_{Move.ToString().ToLowerInvariant()}");

    /// <summary>Lying in wait: breathing, a slow look around, the weight from one shoulder to the other.</summary>
    private static void Idle(RigPose pose, float time)
    {
        float breath = Cycle.Wave(time / 2), look = MathF.Sin(time / 4 * MathF.Tau);
        Crouch(pose, 0.1f + (0.012f * breath));
        pose.Turn(Chest, 2 * breath, 4 * look).Turn(Neck, 4, 12 * look).Turn(Head, -4 + (3 * breath), 14 * MathF.Sin((time / 4 * MathF.Tau) + 0.5f), 6 * look);
        pose.TurnChain(Tail, 4, link => new Vector3(4, 16 * MathF.Sin((time / 2 * MathF.Tau) - (link * 0.8f)), 0));
        Stand(pose, static _ => default);
    }

    /// <summary>Walking: head down, shoulders rolling, one foot after the other.</summary>
    private static void Creep(RigPose pose, float time)
    {
        float share = time / 1.2f;
        Crouch(pose, 0.15f + (0.012f * Cycle.Wave(share * 2)));
        pose.Turn(Hips, 0, 6 * Cycle.Wave(share), 4 * Cycle.Wave(share, 0.2f)).Turn(Chest, 5, -7 * Cycle.Wave(share, 0.1f), -5 * Cycle.Wave(share, 0.3f));
        pose.Turn(Neck, 14, 5 * Cycle.Wave(share, 0.1f)).Turn(Head, -16 + (2 * Cycle.Wave(share * 2)), 3 * Cycle.Wave(share, 0.2f));
        pose.TurnChain(Tail, 4, link => new Vector3(-3, 12 * Cycle.Wave(share, 0.15f * link), 0));
        Stand(pose, foot => FootPath.At(share + foot switch { 0 => 0, 1 => 0.5f, 2 => 0.25f, _ => 0.75f }, 0.68f, 1.1f * 1.2f * 0.68f, 0.12f));
    }

    /// <summary>The run animation: the body folds up in the air and stretches over the ground.</summary>
    private static void Bound(RigPose pose, float time)
    {
        float share = time / 0.5f, stretch = Cycle.Wave(share, 0.1f);
        pose.Move(Body, 0, -0.06f + (0.09f * Cycle.Wave(share, 0.35f)), 0).Turn(Body, 7 * MathF.Sin(share * MathF.Tau));
        pose.Turn(Hips, 8 - (8 * stretch)).Turn(Chest, -4 + (4 * stretch)).Turn(Neck, 12 - (6 * stretch)).Turn(Head, -14);
        pose.TurnChain(Tail, 4, _ => new Vector3(6 * stretch, 0, 0));
        Stand(pose, foot => FootPath.At(share + foot switch { 0 => 0.42f, 1 => 0.5f, 2 => 0, _ => 0.08f }, 0.3f, 6 * 0.5f * 0.3f, 0.3f));
    }

    /// <summary>The attack at close range: rises on its haunches and strikes with the right paw.</summary>
    private static void Claw(RigPose pose, float time)
    {
        float gather = Cycle.Rise(time, 0, 0.28f) * (1 - Cycle.Rise(time, 0.3f, 0.42f)), struck = Cycle.Rise(time, 0.3f, 0.42f) * (1 - Cycle.Rise(time, 0.56f, 0.95f));
        pose.Move(Body, 0, (0.05f * gather) - (0.1f * struck), (-0.12f * gather) + (0.3f * struck)).Turn(Body, (-22 * gather) + (6 * struck));
        pose.Turn(Chest, -8 * gather, (18 * gather) - (26 * struck), (-8 * gather) + (10 * struck)).Turn(Neck, -4 * gather, (-14 * gather) + (18 * struck)).Turn(Head, (-6 * gather) + (10 * struck), -8 * gather);
        pose.TurnChain(Tail, 4, _ => new Vector3(-6 * gather, -12 * struck, 0));
        Stand(pose, foot => foot switch
        {
            0 => new Vector3(0, 0.16f * gather, (0.1f * gather) + (0.16f * struck)),
            1 => new Vector3((0.2f * gather) - (0.3f * struck), (0.75f * gather) + (0.24f * struck), (0.12f * gather) + (0.62f * struck)),
            _ => default,
        });
    }

    /// <summary>The leap: crouches and springs with its front claws forward. The script that plays it moves the entity to where it lands.</summary>
    private static void Leap(RigPose pose, float time)
    {
        float gather = Cycle.Rise(time, 0, 0.18f) * (1 - Cycle.Rise(time, 0.2f, 0.28f)), air = Cycle.Bump(time, 0.18f, 0.62f), land = Cycle.Bump(time, 0.5f, 0.95f);
        pose.Move(Body, 0, (0.66f * air) - (0.26f * gather) - (0.2f * land), -0.2f * gather);
        pose.Turn(Body, (-14 * gather) - (30 * Cycle.Bump(time, 0.18f, 0.42f)) + (24 * Cycle.Bump(time, 0.38f, 0.72f)));
        pose.Turn(Hips, 10 * gather).Turn(Chest, (-10 * air) + (8 * land)).Turn(Neck, (16 * gather) - (14 * air)).Turn(Head, (-18 * gather) + (14 * land));
        pose.TurnChain(Tail, 4, _ => new Vector3((-14 * gather) + (12 * air), 0, 0));
        Stand(pose, foot => foot < 2 ? new Vector3(0, 0.78f * air, 0.34f * air) : new Vector3(0, 0.46f * air, -0.5f * Cycle.Bump(time, 0.18f, 0.52f)));
    }

    private static void Flinch(RigPose pose, float time)
    {
        float struck = Cycle.Rise(time, 0, 0.07f) * (1 - Cycle.Rise(time, 0.12f, 0.5f));
        Crouch(pose, 0.1f + (0.08f * struck));
        pose.Move(Body, 0, 0, -0.14f * struck).Turn(Body, -6 * struck, 0, 8 * struck).Turn(Chest, -10 * struck, 16 * struck).Turn(Neck, -18 * struck, 18 * struck).Turn(Head, 14 * struck, 20 * struck, 16 * struck);
        Stand(pose, foot => new Vector3(0, foot == 1 ? 0.08f * struck : 0, foot < 2 ? -0.08f * struck : 0));
    }

    /// <summary>The defeat: rears once more, then its legs give way and it lies down on its side.</summary>
    private static void Fall(RigPose pose, float time)
    {
        float rear = Cycle.Bump(time, 0, 0.55f), down = Cycle.Rise(time, 0.35f, 0.85f), rest = Cycle.Bump(time, 0.8f, 1.05f);
        pose.Move(Body, 0.2f * down, (0.12f * rear) - (0.55f * down) + (0.03f * rest), -0.1f * rear).Turn(Body, -22 * rear, 0, -76 * down);
        pose.Turn(Neck, (-24 * rear) + (10 * down), 0, -6 * down).Turn(Head, (-16 * rear) + (12 * down), 10 * down).Turn(Hips, 6 * down, -8 * down).Turn(Chest, 0, 8 * down);
        pose.TurnChain(Tail, 4, link => new Vector3(0, 10 * down, 0));
        Stand(pose, foot => new Vector3(0.45f * down, ((foot is 0 or 2 ? 0.34f : 0.06f) * down) + (foot < 2 ? 0.3f * rear : 0), (foot < 2 ? 0.16f : -0.14f) * down));
    }

    /// <summary>The spawn animation: a pool of mist draws itself up into a body.</summary>
    private static void Rise(RigPose pose, float time)
    {
        float up = Cycle.Rise(time, 0.1f, 1), shake = Cycle.Bump(time, 0.85f, 1.4f);
        pose.Scale = new Vector3(Mathx.Lerp(1.5f, 1, up), Mathx.Lerp(0.04f, 1, up), Mathx.Lerp(1.3f, 1, up));
        Crouch(pose, 0.1f + (0.3f * (1 - up)));
        pose.Move(Body, 0, -0.3f * (1 - Cycle.Rise(time, 0, 0.7f)), 0);
        pose.Turn(Neck, 40 * (1 - up), 10 * shake * MathF.Sin(time * 34)).Turn(Head, -14 * shake, 14 * shake * MathF.Sin((time * 34) - 0.7f));
        Stand(pose, static _ => default);
    }

    /// <summary>Lowers the body between the legs by a depth in metres, with the neck slightly bent.</summary>
    private static void Crouch(RigPose pose, float depth) => pose.Move(Body, 0, -depth, 0).Turn(Neck, 6).Turn(Head, -6);

    /// <summary>Sets the feet to their rest position plus an offset.</summary>
    /// <param name="further">Returns the offset of a foot: 0 is front left, 1 front right, 2 hind left, 3 hind right.</param>
    private static void Stand(RigPose pose, Func<int, Vector3> further)
    {
        for (int foot = 0; foot < 4; foot++)
        {
            bool left = foot % 2 == 0;
            string Of(string name) => left ? Rig.Left(name) : Rig.Right(name);
            var (upper, lower, end) = foot < 2 ? (Of(Arm), Of(Elbow), Of(Paw)) : (Of(Thigh), Of(Hock), Of(Foot));
            pose.Reach(upper, lower, end, Skeleton.PlaceOf(end) + further(foot), new Vector3(left ? -0.15f : 0.15f, 0.1f, -1));
        }
    }
}
