using Engine.Animation;
using static Recipes.Creatures.Horse;

namespace Recipes.Creatures;

/// <summary>The animations of a horse.</summary>
public enum HorseMove
{
    Stand,
    Walk,
    Trot,
    Gallop,
    Jump,
}

/// <summary>The animations of a <see cref="Horse"/>.</summary>
public sealed class HorseMoves : Recipe<AnimationClip>
{
    public HorseMove Move;

    protected override AnimationClip Build(RecipeContext context) => (Move switch
    {
        HorseMove.Stand => new Motion(6, Rest) { Repeats = true },
        HorseMove.Walk => new Motion(1.15f, static (pose, time) => Pace(pose, time / 1.15f, 1.7f * 1.15f, 0.64f, 0.16f, 1, [0.25f, 0.75f, 0, 0.5f])) { Repeats = true, Speed = 1.7f, Events = Treads(1.15f, 0, 0.25f, 0.5f, 0.75f) },
        HorseMove.Trot => new Motion(0.68f, static (pose, time) => Pace(pose, time / 0.68f, 4 * 0.68f, 0.42f, 0.24f, 2, [0, 0.5f, 0.5f, 0])) { Repeats = true, Speed = 4, Events = Treads(0.68f, 0, 0.5f) },
        HorseMove.Gallop => new Motion(0.52f, Gallop) { Repeats = true, Speed = 9, Events = Treads(0.52f, 0, 0.12f, 0.43f) },
        _ => new Motion(1.1f, Jump) { Events = [new ClipEvent(0.2f, "Leave"), new ClipEvent(0.8f, "Land")] },
    }).Record(Skeleton, $"horse_{Move.ToString().ToLowerInvariant()}");

    /// <summary>Creates the animation events for the sounds of the hooves.</summary>
    /// <param name="round">Duration of the cycle in seconds.</param>
    /// <param name="beats">The times at which hooves land, as fractions of the cycle.</param>
    private static ClipEvent[] Treads(float round, params ReadOnlySpan<float> beats)
    {
        var treads = new ClipEvent[beats.Length];
        for (int i = 0; i < treads.Length; i++) treads[i] = ClipEvents.Sound((beats[i] * round) + 0.02f, "Steps/Hoof");
        return treads;
    }

    /// <summary>Standing: shifts its weight, looks around, lowers its head to the grass, and drives a fly away.</summary>
    private static void Rest(RigPose pose, float time)
    {
        float graze = Cycle.Bump(time, 2.6f, 5.6f), look = Cycle.Bump(time, 0.4f, 2.4f), breath = Cycle.Wave(time / 2);
        pose.Move(Body, 0.02f * Cycle.Wave(time / 6), -0.02f + (0.006f * breath), 0).Turn(Body, 0, 0, 1.2f * Cycle.Wave(time / 6));
        pose.Turn(Neck, 2 + breath + (34 * graze), 14 * look).Turn(Crest, 24 * graze, 12 * look).Turn(Head, (14 * graze) - 2, 10 * look, 4 * look);
        pose.TurnChain(Tail, 3, link => new Vector3(0, 0, 16 * Cycle.Bump(time, 1.2f, 2.2f) * MathF.Sin((time * 9) - link)));
        Stand(pose, static _ => default);
    }

    /// <summary>Poses the horse in a walk or trot.</summary>
    /// <param name="share">The phase of the cycle.</param>
    /// <param name="stride">The distance of one cycle in metres.</param>
    /// <param name="stance">The fraction of the cycle for which a hoof is on the ground.</param>
    /// <param name="lift">The height of a hoof in the middle of its swing, in metres.</param>
    /// <param name="beats">The phase at which each hoof lands, in the order of <see cref="Stand"/>.</param>
    /// <param name="effort">How strongly the body moves: 1 for walking.</param>
    private static void Pace(RigPose pose, float share, float stride, float stance, float lift, float effort, float[] beats)
    {
        pose.Move(Body, 0, -0.03f + (0.018f * effort * Cycle.Wave(share * 2, 0.4f)), 0).Turn(Body, 0.8f * effort * Cycle.Wave(share * 2, 0.2f));
        pose.Turn(Hips, 0, 3 * Cycle.Wave(share, 0.1f), 2 * Cycle.Wave(share, 0.3f)).Turn(Chest, 0, -3 * Cycle.Wave(share, 0.2f));
        pose.Turn(Neck, -2 + (4 * Cycle.Wave(share * 2, 0.5f))).Turn(Crest, 2 * Cycle.Wave(share * 2, 0.6f)).Turn(Head, 2 - (3 * Cycle.Wave(share * 2, 0.6f)));
        Stand(pose, leg => FootPath.At(share - beats[leg], stance, stride * stance, lift));
    }

    /// <summary>Gallop, with a moment in which no hoof touches the ground.</summary>
    private static void Gallop(RigPose pose, float time)
    {
        float share = time / 0.52f, roll = Cycle.Wave(share, 0.1f);
        pose.Move(Body, 0, 0.02f + (0.07f * Cycle.Wave(share, 0.72f)), 0).Turn(Body, 6 * MathF.Sin((share - 0.1f) * MathF.Tau));
        pose.Turn(Hips, 5 * roll).Turn(Chest, -3 * roll).Turn(Neck, 24 + (9 * Cycle.Wave(share, 0.3f))).Turn(Crest, 4).Turn(Head, -24 - (6 * Cycle.Wave(share, 0.35f)));
        Stand(pose, leg => FootPath.At(share - leg switch { 0 => 0.36f, 1 => 0.5f, 2 => 0, _ => 0.12f }, 0.24f, 9 * 0.52f * 0.24f, 0.36f));
    }

    /// <summary>The jump, without the upward movement of the horse.</summary>
    private static void Jump(RigPose pose, float time)
    {
        float gather = Cycle.Bump(time, 0, 0.28f), air = Cycle.Bump(time, 0.14f, 0.86f), rise = Cycle.Bump(time, 0.1f, 0.5f), drop = Cycle.Bump(time, 0.46f, 0.9f), land = Cycle.Bump(time, 0.78f, 1.1f);
        pose.Move(Body, 0, (-0.1f * gather) - (0.12f * land), 0).Turn(Body, (-20 * rise) + (16 * drop)).Turn(Neck, (-6 * rise) + (18 * drop)).Turn(Head, -10 * drop);
        Stand(pose, leg => leg < 2 ? new Vector3(0, 0.46f * air, (0.1f * rise) + (0.2f * drop)) : new Vector3(0, 0.26f * air, -0.5f * air));
    }

    /// <summary>Sets the hooves to their rest position plus an offset, and tilts the raised ones.</summary>
    /// <param name="further">Returns the offset of a hoof: 0 is front left, 1 front right, 2 hind left, 3 hind right.</param>
    private static void Stand(RigPose pose, Func<int, Vector3> further)
    {
        for (int leg = 0; leg < 4; leg++)
        {
            string Of(string name) => leg % 2 == 0 ? Rig.Left(name) : Rig.Right(name);
            var (upper, lower, end) = leg < 2 ? (Of(Arm), Of(Knee), Of(Hoof)) : (Of(Thigh), Of(Hock), Of(Foot));
            var step = further(leg);
            pose.Reach(upper, lower, end, Skeleton.PlaceOf(end) + step, new Vector3(0, 0, leg < 2 ? 1 : -1), new Vector3(130 * step.Y, 0, 0));
        }
    }
}
