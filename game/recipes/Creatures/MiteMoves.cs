/*
 * Holds the motions of the mite in a table from clip name to Motion, which Mite hands on as its
 * Moves. Most entries divide the time by the clip length and pass the resulting share, 0 to 1, so
 * that one pose function serves clips of different length and strength; Snap and Rise take
 * seconds. The legs are turned directly at their bones, without targets on the ground.
 */
using static Recipes.Creatures.Mite;

namespace Recipes.Creatures;

/// <summary>The animations of a <see cref="Mite"/>: nervous and never still.</summary>
internal static class MiteMoves
{
    /// <summary>
    /// The divisor in an entry must equal its length, or the motion would end early or be cut off.
    /// The negative reach of "walk" swaps which diagonal pair of legs leads.
    /// </summary>
    public static readonly IReadOnlyDictionary<string, Motion> All = new Dictionary<string, Motion>
    {
        ["idle1"] = new(1.6f, static (pose, time) => Wait(pose, time / 1.6f, 14)),
        ["idle3"] = new(1.2f, static (pose, time) => Wait(pose, time / 1.2f, 26)),
        ["spawn"] = new(1, Rise),
        ["run"] = new(0.35f, static (pose, time) => Trot(pose, time / 0.35f, 44, 0.06f)),
        ["walk"] = new(0.55f, static (pose, time) => Trot(pose, time / 0.55f, -26, 0.03f)),
        ["left"] = new(0.5f, static (pose, time) => Sidle(pose, time / 0.5f, -1)),
        ["right"] = new(0.5f, static (pose, time) => Sidle(pose, time / 0.5f, 1)),
        ["skill1"] = new(0.8f, Snap),
        ["hit"] = new(0.35f, static (pose, time) => Reel(pose, time / 0.35f, 0.6f)),
        ["hit1"] = new(0.4f, static (pose, time) => Reel(pose, time / 0.4f, 1)),
        ["hit2"] = new(0.5f, static (pose, time) => Reel(pose, time / 0.5f, 1.6f)),
        ["die"] = new(0.6f, static (pose, time) => Burst(pose, time / 0.6f, 0.5f, 0)),
        ["die1"] = new(0.6f, static (pose, time) => Burst(pose, time / 0.6f, 0.8f, 200)),
        ["die2"] = new(0.8f, static (pose, time) => Burst(pose, time / 0.8f, 1.4f, 400)),
    };

    /// <summary>
    /// Breath runs twice and the look once per clip, so the end meets the start. A reach of 0
    /// leaves the legs at rest.
    /// </summary>
    private static void Wait(RigPose pose, float share, float look)
    {
        float breath = Cycle.Wave(share * 2);
        pose.Move(Body, 0, -0.01f + (0.01f * breath), 0).Turn(Head, -6 + (4 * breath), look * MathF.Sin(share * MathF.Tau), 8 * Cycle.Wave(share)).Turn(Crest, 8 * breath);
        Step(pose, 0, 0);
    }

    private static void Trot(RigPose pose, float share, float reach, float bounce)
    {
        // The inner term maps the wave from -1..1 to 0..1, so the body only rises from its rest
        // height, by at most the bounce. The extra offsets put head and crest out of step with it,
        // which makes them look loose.
        pose.Move(Body, 0, bounce * (0.5f + (0.5f * Cycle.Wave(share * 2))), 0).Turn(Body, 6, 0, 5 * Cycle.Wave(share)).Turn(Head, -8 - (6 * Cycle.Wave(share * 2, 0.1f))).Turn(Crest, -12 + (14 * Cycle.Wave(share * 2, 0.2f)));
        Step(pose, share, reach);
    }

    private static void Sidle(RigPose pose, float share, float side)
    {
        pose.Move(Body, 0, 0.025f * (0.5f + (0.5f * Cycle.Wave(share * 2))), 0).Turn(Body, 0, 0, -7 * side).Turn(Head, -4, 8 * side * Cycle.Wave(share)).Turn(Crest, 6 * Cycle.Wave(share * 2));
        foreach (var (name, from) in (ReadOnlySpan<(string, float)>)[(Rig.Left(Fore), 0), (Rig.Right(Fore), 0.5f), (Rig.Left(Hind), 0.5f), (Rig.Right(Hind), 0)])
            pose.Turn(name, 0, 0, 24 * Cycle.Wave(share + from) * side);
    }

    /// <summary>The attack: ducks, and leaps forward.</summary>
    private static void Snap(RigPose pose, float time)
    {
        // The duck and the leap overlap by 0.12 s, so one flows into the other. The leap carries
        // the body up to 1.1 m forward and back again by 0.6 s, so the clip ends where it began.
        float duck = Cycle.Bump(time, 0, 0.36f), leap = Cycle.Bump(time, 0.24f, 0.6f);
        pose.Move(Body, 0, (-0.08f * duck) + (0.22f * leap), (-0.1f * duck) + (1.1f * leap)).Turn(Body, (14 * duck) - (24 * leap)).Turn(Head, (-16 * duck) + (34 * leap)).Turn(Crest, -30 * leap);
        foreach (string leg in (ReadOnlySpan<string>)[Rig.Left(Fore), Rig.Right(Fore)]) pose.Turn(leg, -70 * leap);
        foreach (string leg in (ReadOnlySpan<string>)[Rig.Left(Hind), Rig.Right(Hind)]) pose.Turn(leg, 50 * leap);
    }

    private static void Reel(RigPose pose, float share, float strength)
    {
        // The limits are shares of the clip: in "hit2", 0.5 s long, the recoil is complete after
        // 0.1 s. Strength scales the body's shift and backward tilt, but not the head or the
        // crest.
        float struck = Cycle.Rise(share, 0, 0.2f) * (1 - Cycle.Rise(share, 0.35f, 1));
        pose.Move(Body, 0, 0.08f * struck * strength, -0.14f * struck * strength).Turn(Body, -26 * struck * strength, 0, 12 * struck).Turn(Head, -20 * struck, 14 * struck).Turn(Crest, 30 * struck);
    }

    /// <summary>The defeat animation: the mite is thrown up and back, and shrinks to nothing.</summary>
    /// <param name="share">The progress of the animation, 0 to 1.</param>
    /// <param name="height">The height of the throw, in metres.</param>
    /// <param name="spin">The rotation backwards in degrees.</param>
    private static void Burst(RigPose pose, float share, float height, float spin)
    {
        float away = Cycle.Rise(share, 0.45f, 1);
        // The mite first swells by up to a quarter, and then shrinks to a scale of 0 at the end.
        pose.Scale = new Vector3(1 - away) + (new Vector3(0.25f) * Cycle.Bump(share, 0.1f, 0.6f));
        // The sine peaks at a share of 0.83 and is still 0.95 at the end, so the mite vanishes in
        // the air: with a height of 0.8, about 0.76 m up and 0.4 m back.
        pose.Move(Body, 0, height * MathF.Sin(share * MathF.PI * 0.6f), -0.5f * height * share).Turn(Body, -spin * share, 0, 20 * share).Turn(Head, -30 * share);
        // Splays the legs to both sides. The sign relies on names from Rig.Left ending in L.
        foreach (string leg in (ReadOnlySpan<string>)[Rig.Left(Fore), Rig.Right(Fore), Rig.Left(Hind), Rig.Right(Hind)]) pose.Turn(leg, 0, 0, 50 * share * (leg.EndsWith('L') ? -1 : 1));
    }

    /// <summary>The spawn animation: grows out of the ground, and shakes its head.</summary>
    private static void Rise(RigPose pose, float time)
    {
        float up = Cycle.Rise(time, 0, 0.6f), shake = Cycle.Bump(time, 0.5f, 1);
        // Only the height gets the extra stretch of up to 30 percent, so the mite shoots up before
        // it settles at its normal size.
        pose.Scale = new Vector3(up, up * (1 + (0.3f * Cycle.Bump(time, 0.3f, 0.7f))), up);
        pose.Move(Body, 0, -0.2f * (1 - up), 0).Turn(Head, 0, 20 * shake * MathF.Sin(time * 40), 0).Turn(Crest, 20 * (1 - up));
    }

    /// <summary>
    /// Legs move in diagonal pairs, half a cycle apart. Within a pair the hind leg is offset by
    /// 0.08 of a cycle, which keeps the gait from looking mechanical.
    /// </summary>
    private static void Step(RigPose pose, float share, float reach)
    {
        pose.Turn(Rig.Left(Fore), reach * Cycle.Wave(share)).Turn(Rig.Right(Hind), reach * Cycle.Wave(share, 0.08f));
        pose.Turn(Rig.Right(Fore), reach * Cycle.Wave(share, 0.5f)).Turn(Rig.Left(Hind), reach * Cycle.Wave(share, 0.58f));
    }
}
