/*
 * Builds one animation clip for each move of the keeper, a boss with a club in its right fist.
 * Build picks a Motion, which pairs a length in seconds with a pose function and often timed
 * events, and records it on the shared Skeleton. A pose function turns the time into a few
 * overlapping weights, mixes the offsets and angles of trunk and head by them, and then leaves the
 * limbs to Stand and Hold. The functions keep no state between frames.
 */
using Engine.Animation;
using static Recipes.Creatures.Keeper;

namespace Recipes.Creatures;

/// <summary>The animations of the keeper. Attacks are named like the first skill that uses them, except for Conjure.</summary>
public enum KeeperMove
{
    Idle,
    Walk,
    Run,
    Sweep,
    Slab,
    Crash,
    Knell,

    /// <summary>A summoning with the free hand, for the skills "dark_moths" and "dark_swallows".</summary>
    Conjure,

    /// <summary>A roar, when the boss wakes and when the next phase of the fight begins.</summary>
    Rouse,
    Hit,
    Die,
    /// <summary>
    /// Has no arm of its own in Build: the default arm supplies Rise, and would do so for a newly
    /// added member too.
    /// </summary>
    Born,
}

/// <summary>The animations of a <see cref="Keeper"/>. Each attack is preceded by a slow, clearly visible preparation.</summary>
public sealed class KeeperMoves : Recipe<AnimationClip>
{
    public KeeperMove Move;

    /// <summary>Playback speed of <see cref="KeeperMove.Conjure"/>: 2 for twice as fast.</summary>
    public float Haste = 1;

    /// <summary>
    /// The times in an arm must agree with its pose function: the hit of Knell at 1.8 s is where
    /// its strike weight is complete. The step length is speed times duration times the share of
    /// the cycle in which a foot stands, when walking 1.2 * 1.9 * 0.64 = 1.46 m, so that a planted
    /// foot does not slide. With a Haste of 2, Conjure lasts 0.9 s and hits at 0.6 s, and its pose
    /// time runs twice as fast to match.
    /// </summary>
    protected override AnimationClip Build(RecipeContext context) => (Move switch
    {
        KeeperMove.Idle => new Motion(5, Idle) { Repeats = true },
        KeeperMove.Walk => new Motion(1.9f, static (pose, time) => Stride(pose, time / 1.9f, 0.64f, 1.2f * 1.9f * 0.64f, 0.22f, 1)) { Repeats = true, Speed = 1.2f, Events = ClipEvents.HeavySteps(1.9f) },
        KeeperMove.Run => new Motion(1.1f, static (pose, time) => Stride(pose, time / 1.1f, 0.5f, 2.6f * 1.1f * 0.5f, 0.34f, 1.9f)) { Repeats = true, Speed = 2.6f, Events = ClipEvents.HeavySteps(1.1f) },
        KeeperMove.Sweep => new Motion(1.7f, Sweep) { Events = [ClipEvents.Sound(0.08f, "Creatures/Keeper"), ClipEvents.Hit(0.9f)] },
        KeeperMove.Slab => new Motion(1.8f, Slab) { Events = [ClipEvents.Sound(0.3f, "Fight/Ground"), ClipEvents.Sound(0.6f, "Fight/Fist"), ClipEvents.Hit(1.2f)] },
        KeeperMove.Crash => new Motion(1.9f, Crash) { Events = [ClipEvents.Sound(0.08f, "Creatures/Keeper"), ClipEvents.Hit(1)] },
        KeeperMove.Knell => new Motion(2.7f, Knell) { Events = [ClipEvents.Sound(0.3f, "Creatures/Keeper"), ClipEvents.Hit(1.8f)] },
        KeeperMove.Conjure => new Motion(1.8f / Haste, (pose, time) => Conjure(pose, time * Haste)) { Events = [ClipEvents.Sound(0.08f, "Creatures/Keeper"), ClipEvents.Hit(1.2f / Haste)] },
        KeeperMove.Rouse => new Motion(1.8f, Rouse) { Events = [ClipEvents.Sound(0.35f, "Creatures/KeeperRouse")] },
        KeeperMove.Hit => new Motion(0.5f, Flinch) { Events = [ClipEvents.Sound(0, "Creatures/KeeperHurt")] },
        KeeperMove.Die => new Motion(3, Fall) { Events = [ClipEvents.Sound(0.05f, "Creatures/KeeperRouse"), ClipEvents.Sound(0.9f, "Fight/Ground"), ClipEvents.Sound(2, "Skills/Toll"), ClipEvents.Sound(2, "Fight/Ground")] },
        _ => new Motion(2.4f, Rise) { Events = [ClipEvents.Sound(0.1f, "Creatures/Born"), ClipEvents.Sound(1.3f, "Creatures/Keeper")] },
    }).Record(Skeleton, $"keeper_{Move.ToString().ToLowerInvariant()}");

    // ---- Idle and movement -----------------------------------------------------------------------------------

    /// <summary>Idle: the bell swings a little, and the head turns from side to side.</summary>
    private static void Idle(RigPose pose, float time)
    {
        // The periods of 2.5 s and 5 s both divide the clip length of 5 s, so the last frame meets
        // the first and the loop does not jump.
        float breath = Cycle.Wave(time / 2.5f), look = MathF.Sin(time / 5 * MathF.Tau);
        pose.Move(Body, 0.05f * look, -0.05f + (0.025f * breath), 0).Turn(Bell, 3 + (1.5f * breath), 3 * look, 2.5f * MathF.Sin((time / 2.5f * MathF.Tau) + 1)).Turn(Head, 8 - (2 * breath), 18 * MathF.Sin((time / 5 * MathF.Tau) + 0.5f), 6 * look);
        Stand(pose, default, default);
        Hold(pose, new Vector3(0, 0.03f * breath, 0), default, default);
    }

    /// <summary>
    /// Serves walking and running. The share is the progress through a cycle of two steps, and
    /// effort scales the sway: the body leans 2 degrees at 1, and 3.8 at 1.9.
    /// </summary>
    private static void Stride(RigPose pose, float share, float stance, float length, float lift, float effort)
    {
        // Doubling the share gives one bob per step. The body stays below its rest height, when
        // walking between -0.13 and -0.05 m, which leaves the legs slack to reach the ground.
        pose.Move(Body, 0.08f * Cycle.Wave(share, 0.3f), -0.09f + (0.04f * effort * Cycle.Wave(share * 2, 0.35f)), 0).Turn(Body, 2 * effort, 6 * Cycle.Wave(share, 0.05f), 4 * Cycle.Wave(share, 0.3f));
        pose.Turn(Bell, 3 * effort, -10 * Cycle.Wave(share, 0.1f), -5 * effort * Cycle.Wave(share, 0.4f)).Turn(Head, 4 - (4 * effort), 5 * Cycle.Wave(share, 0.1f), 0);
        Stand(pose, FootPath.At(share, stance, length, lift), FootPath.At(share + 0.5f, stance, length, lift));
        float swing = 0.2f * effort * Cycle.Wave(share, 0.05f);
        Hold(pose, new Vector3(0.05f, 0.05f, -swing), new Vector3(0.05f, 0.12f, swing), new Vector3(-10, 0, 0));
    }

    // ---- Attacks ---------------------------------------------------------------------------------------------

    /// <summary>An attack: swings the club in a wide arc in front of the body.</summary>
    private static void Sweep(RigPose pose, float time)
    {
        // The wind-up is held from 0.6 to 0.74 s, and front bridges it and the follow-through
        // around the hit at 0.9 s. The weights are back at zero before 1.7 s, so the clip ends at
        // rest.
        float back = Cycle.Rise(time, 0, 0.6f) * (1 - Cycle.Rise(time, 0.74f, 0.88f)), front = Cycle.Bump(time, 0.74f, 1.02f), over = Cycle.Rise(time, 0.84f, 1) * (1 - Cycle.Rise(time, 1.2f, 1.66f));
        pose.Move(Body, (0.12f * back) - (0.1f * over), -0.14f * (back + over), (-0.1f * back) + (0.2f * over)).Turn(Body, 4 * over, (34 * back) - (30 * over), 0);
        pose.Turn(Bell, (-4 * back) + (10 * over), (30 * back) - (34 * over), (-6 * back) + (6 * over)).Turn(Head, 0, (-50 * back) + (44 * over));
        Stand(pose, new Vector3(-0.1f, 0, 0.3f * over), new Vector3(0.16f, 0, -0.3f) * (back + over));
        // The right fist passes three places: out and back, ahead, and across the body, as a
        // negative x points inwards. Without the front term it would cut straight across instead
        // of sweeping an arc. The largest weight sets the tilt, as a sum could tip the club beyond
        // -49 degrees where they overlap.
        Hold(pose, new Vector3(0.3f, 0.5f, -0.3f) * (back + over), (new Vector3(0.5f, 0.75f, -0.9f) * back) + (new Vector3(0.1f, 0.5f, 0.9f) * front) + (new Vector3(-1.5f, 0.5f, 0.6f) * over),
            new Vector3(-49 * Math.Max(back, Math.Max(front, over)), (110 * back) - (80 * over), 0));
    }

    /// <summary>An attack: tears a slab out of the floor and throws it.</summary>
    private static void Slab(RigPose pose, float time)
    {
        // The left fist does the work: down to the floor, overhead, then forward. The arm is fully
        // forward at 0.72 s, but the hit follows only at 1.2 s, about half a second later.
        float down = Cycle.Bump(time, 0, 0.5f), up = Cycle.Rise(time, 0.26f, 0.5f) * (1 - Cycle.Rise(time, 0.58f, 0.7f)), thrown = Cycle.Rise(time, 0.58f, 0.72f) * (1 - Cycle.Rise(time, 1, 1.7f));
        pose.Move(Body, 0, (-0.34f * down) - (0.12f * thrown), (0.1f * down) - (0.16f * up) + (0.22f * thrown)).Turn(Body, (16 * down) - (12 * up) + (14 * thrown), (-10 * up) + (18 * thrown));
        pose.Turn(Bell, (18 * down) - (16 * up) + (16 * thrown), (-22 * up) + (26 * thrown)).Turn(Head, (-16 * down) + (12 * up) - (20 * thrown), (20 * up) - (24 * thrown));
        Stand(pose, new Vector3(-0.1f, 0, (-0.3f * up) + (0.1f * thrown)), new Vector3(0.1f, 0, 0.25f * (up + thrown)));
        Hold(pose, (new Vector3(-0.2f, -0.75f, 0.55f) * down) + (new Vector3(-0.25f, 2.6f, -0.5f) * up) + (new Vector3(-0.5f, 0.5f, 1.2f) * thrown), new Vector3(0.1f, 0.2f, -0.2f) * (up + thrown), default);
    }

    /// <summary>An attack: jumps, and comes down club first.</summary>
    private static void Crash(RigPose pose, float time)
    {
        // The jump lasts from 0.28 to 1 s, when the hit event fires. Down starts at 0.9 s, before
        // high has faded, so the club is already falling when the feet land.
        float crouch = Cycle.Bump(time, 0, 0.42f), air = Cycle.Bump(time, 0.28f, 1), high = Cycle.Rise(time, 0.2f, 0.6f) * (1 - Cycle.Rise(time, 0.88f, 1)), down = Cycle.Rise(time, 0.9f, 1.01f) * (1 - Cycle.Rise(time, 1.3f, 1.86f)), shake = MathF.Sin(time * 55) * Cycle.Bump(time, 0.98f, 1.25f);
        pose.Move(Body, 0, (-0.42f * crouch) + (1.7f * air) - (0.42f * down) + (0.02f * shake), 0).Turn(Body, (14 * crouch) - (16 * high) + (22 * down));
        pose.Turn(Bell, (10 * crouch) - (18 * high) + (20 * down), 0, 2 * shake).Turn(Head, (14 * high) - (26 * down));
        // Foot and fist targets are measured from the rest skeleton and do not follow the body, so
        // the jump is added to each. It exceeds the body's 1.7 m by 0.2 m, which tucks the legs.
        var lifted = new Vector3(0, 1.9f, 0) * air;
        Stand(pose, lifted + (new Vector3(-0.12f, 0, 0.35f) * (high + down)), lifted + (new Vector3(0.12f, 0, -0.3f) * (high + down)));
        Hold(pose, lifted + (new Vector3(0.3f, 0.9f, -0.2f) * high) + (new Vector3(0.3f, 0.1f, -0.1f) * down), lifted + (new Vector3(-0.4f, 2.2f, -0.5f) * high) + (new Vector3(-0.75f, -0.15f, 1) * down), new Vector3(-150 * high, 0, 0));
    }

    /// <summary>Raises the club, long enough for players to run away, and then strikes its own bell.</summary>
    private static void Knell(RigPose pose, float time)
    {
        // The club is up at 0.95 s and stays there until 1.62 s as a warning. Ring starts with the
        // blow at 1.8 s, where its sine is zero, so the bell does not jump; half a second later
        // about 14 percent is left. The last factor keeps ring at zero before the blow.
        float lifted = Cycle.Rise(time, 0.1f, 0.95f) * (1 - Cycle.Rise(time, 1.62f, 1.8f)), struck = Cycle.Rise(time, 1.64f, 1.8f) * (1 - Cycle.Rise(time, 2.1f, 2.66f)), ring = MathF.Sin((time - 1.8f) * 42) * MathF.Exp(-4 * MathF.Max(0, time - 1.8f)) * (time > 1.8f ? 1 : 0), tremble = MathF.Sin(time * 36) * lifted;
        pose.Move(Body, 0.015f * tremble, (0.08f * lifted) - (0.12f * struck), 0).Turn(Body, -4 * lifted, 8 * lifted);
        pose.Turn(Bell, (-12 * lifted) + (4 * struck) + (5 * ring), (16 * lifted) - (8 * struck), 4 * ring).Turn(Head, (-26 * lifted) + (22 * struck), 0, tremble);
        Stand(pose, new Vector3(-0.2f, 0, 0.1f) * (lifted + struck), new Vector3(0.2f, 0, -0.1f) * (lifted + struck));
        Hold(pose, new Vector3(0.5f, 1.5f, 0.1f) * lifted, (new Vector3(0.35f, 1.9f, 0.3f) * lifted) + (new Vector3(0.1f, 0.45f, 0.75f) * struck), new Vector3((-120 * lifted) - (49 * struck), (30 * lifted) - (125 * struck), 0));
    }

    /// <summary>Draws its free hand up in front of its mask, and then swings it forward and outwards.</summary>
    private static void Conjure(RigPose pose, float time)
    {
        // These times hold for a Haste of 1, as Build scales the time before the call. The gesture
        // is complete at 1.18 s, just before the hit.
        float drawn = Cycle.Rise(time, 0.05f, 0.75f) * (1 - Cycle.Rise(time, 0.98f, 1.14f)), open = Cycle.Rise(time, 1, 1.18f) * (1 - Cycle.Rise(time, 1.4f, 1.78f)), tremble = MathF.Sin(time * 40) * drawn;
        pose.Move(Body, 0, (-0.1f * drawn) - (0.06f * open), (-0.06f * drawn) + (0.16f * open)).Turn(Body, (-3 * drawn) + (8 * open), (-16 * drawn) + (14 * open));
        pose.Turn(Bell, (8 * drawn) - (6 * open), (-18 * drawn) + (18 * open), tremble).Turn(Head, (12 * drawn) - (16 * open), 12 * drawn);
        Stand(pose, new Vector3(-0.1f, 0, 0.25f) * open, new Vector3(0.15f, 0, -0.2f) * (drawn + open));
        Hold(pose, (new Vector3(-0.85f, 1.5f, 0.55f) * drawn) + (new Vector3(0.25f, 1.2f, 1) * open), new Vector3(0.15f, 0.15f, -0.1f) * (drawn + open), default);
    }

    // ---- Reactions -------------------------------------------------------------------------------------------

    /// <summary>The roar: throws its arms apart, and the bell trembles.</summary>
    private static void Rouse(RigPose pose, float time)
    {
        float bent = Cycle.Bump(time, 0, 0.6f), open = Cycle.Rise(time, 0.3f, 0.6f) * (1 - Cycle.Rise(time, 1.25f, 1.76f)), shake = MathF.Sin(time * 48) * open;
        pose.Move(Body, 0.01f * shake, (-0.25f * bent) - (0.05f * open), 0.05f * open).Turn(Body, (14 * bent) - (8 * open)).Turn(Bell, (14 * bent) - (16 * open), 0, 1.2f * shake).Turn(Head, (20 * bent) - (22 * open), 3 * shake);
        Stand(pose, new Vector3(-0.2f, 0, 0.1f) * open, new Vector3(0.2f, 0, 0.1f) * open);
        Hold(pose, (new Vector3(-0.6f, 0.1f, 0.3f) * bent) + (new Vector3(0.6f, 0.9f, -0.2f) * open), (new Vector3(-0.6f, 0.1f, 0.3f) * bent) + (new Vector3(0.6f, 0.9f, -0.2f) * open), new Vector3(-60, 40, 0) * open);
    }

    private static void Flinch(RigPose pose, float time)
    {
        // The recoil is complete after 0.07 s and fades until the clip ends at 0.5 s. Feet and
        // fists keep their rest places, so the trunk gives way between them.
        float struck = Cycle.Rise(time, 0, 0.07f) * (1 - Cycle.Rise(time, 0.12f, 0.5f));
        pose.Move(Body, 0, -0.04f * struck, -0.06f * struck).Turn(Bell, -5 * struck, 5 * struck, 4 * struck).Turn(Head, 8 * struck, 16 * struck, 8 * struck);
        Stand(pose, default, default);
        Hold(pose, default, default, default);
    }

    /// <summary>The defeat: goes to one knee, leans on its club, and then falls forward.</summary>
    private static void Fall(RigPose pose, float time)
    {
        // Knee and last never fall back, so the clip ends lying down. Their terms add up: the body
        // leans 12 degrees on one knee and 64 at the end. Rock starts at 2 s, with the impact, and
        // dies away.
        float knee = Cycle.Rise(time, 0.3f, 0.95f), last = Cycle.Rise(time, 1.5f, 2.02f), rock = MathF.Sin((time - 2) * 9) * MathF.Exp(-3 * MathF.Max(0, time - 2)) * (time > 2 ? 1 : 0), tremble = MathF.Sin(time * 30) * Cycle.Bump(time, 0.9f, 1.6f);
        pose.Move(Body, 0.01f * tremble, (-0.5f * knee) - (0.42f * last), (0.1f * knee) + (0.5f * last)).Turn(Body, (12 * knee) + (52 * last), 0, (-4 * knee) + (7 * rock));
        pose.Turn(Bell, (8 * knee) + (10 * last), 0, 5 * rock).Turn(Head, (12 * knee) + (14 * last), 10 * last, (8 * knee) - (14 * last));
        Stand(pose, new Vector3(-0.1f * knee, 0, (0.3f * knee) - (0.5f * last)), new Vector3(0.15f * knee, 0, (-0.55f * knee) - (0.2f * last)));
        // The factor 1 - last withdraws the leaning posture of the club arm during the fall. The
        // left fist lacks it, so its two offsets add up.
        Hold(pose, (new Vector3(0.1f, -0.3f, 0.3f) * knee) + (new Vector3(0.3f, -0.55f, 0.75f) * last), (new Vector3(-0.5f, 0.15f, 0.5f) * knee * (1 - last)) + (new Vector3(0.3f, -0.85f, 0.6f) * last), (new Vector3(38, 0, 0) * knee * (1 - last)) + (new Vector3(-45, 60, 0) * last));
    }

    /// <summary>The spawn animation: stands up from the floor, on which the bell rests at first.</summary>
    private static void Rise(RigPose pose, float time)
    {
        // The offsets shrink with 1 - up and are gone at 1.7 s. The head is raised later, from 1.2
        // to 2.1 s.
        float up = Cycle.Rise(time, 0.4f, 1.7f), look = Cycle.Rise(time, 1.2f, 2.1f);
        pose.Move(Body, 0, -0.98f * (1 - up), 0).Turn(Bell, 0, 0, 5 * MathF.Sin(time * 9) * (1 - up)).Turn(Head, 50 * (1 - look));
        Stand(pose, new Vector3(-0.1f, 0, 0.2f) * (1 - up), new Vector3(0.1f, 0, 0.2f) * (1 - up));
        Hold(pose, new Vector3(-0.2f, -0.7f, 0.2f) * (1 - up), new Vector3(0.1f, -0.8f, 0.1f) * (1 - up), new Vector3(-42, 0, 0) * (1 - up));
    }

    // ---- Limbs -----------------------------------------------------------------------------------------------

    /// <summary>Sets each foot to its rest position plus an offset.</summary>
    private static void Stand(RigPose pose, Vector3 left, Vector3 right)
    {
        // Offsets are not mirrored here, unlike in Hold: a wider stance needs a negative x on the
        // left and a positive one on the right.
        foreach (bool isLeft in (ReadOnlySpan<bool>)[true, false])
        {
            string Of(string name) => isLeft ? Rig.Left(name) : Rig.Right(name);
            pose.Reach(Of(Thigh), Of(Knee), Of(Foot), Skeleton.PlaceOf(Of(Foot)) + (isLeft ? left : right), new Vector3(isLeft ? -0.4f : 0.4f, 0, 1));
        }
    }

    /// <summary>Moves each fist by an offset from its rest position. The x of an offset points outwards.</summary>
    /// <param name="club">Rotation of the club in degrees. At 0 it points forward and down, at -49 about x it is nearly horizontal.</param>
    private static void Hold(RigPose pose, Vector3 left, Vector3 right, Vector3 club)
    {
        foreach (bool isLeft in (ReadOnlySpan<bool>)[true, false])
        {
            string Of(string name) => isLeft ? Rig.Left(name) : Rig.Right(name);
            // Left is negative x, so an outward offset of 0.3 becomes -0.3 for the left fist.
            // Height and depth stay as given, and only the right fist receives the club's
            // rotation.
            float side = isLeft ? -1 : 1;
            pose.Reach(Of(Arm), Of(Elbow), Of(Fist), Skeleton.PlaceOf(Of(Fist)) + ((isLeft ? left : right) * new Vector3(side, 1, 1)), new Vector3(side, -0.2f, -0.8f), isLeft ? default : club);
        }
    }
}
