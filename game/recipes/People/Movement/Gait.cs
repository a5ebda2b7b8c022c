using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>The walk and run cycle: two steps with root motion. Feet don't slide while they are on the ground.</summary>
public sealed class Gait : Recipe<AnimationClip>
{
    /// <summary>The speed of the root motion, in metres per second.</summary>
    public float Speed = 1.5f;

    /// <summary>Duration of the walk or run cycle, which has two steps, in seconds.</summary>
    public float Round = 1.02f;

    /// <summary>Fraction of the cycle for which a foot is on the ground. Below 0.5 there are phases without contact.</summary>
    public float Stance = 0.6f;

    /// <summary>Maximum height of a foot during its swing, in metres.</summary>
    public float Lift = 0.09f;

    /// <summary>Amplitude of the vertical movement of the hips, in metres.</summary>
    public float Bob = 0.022f;

    /// <summary>Mean distance of the hips below their rest position, in metres.</summary>
    public float Sink = 0.03f;

    /// <summary>Forward lean of the body, in degrees.</summary>
    public float Lean = 3;

    /// <summary>Amplitude of the arms' swing, in degrees.</summary>
    public float ArmSwing = 21;

    public float Elbow = 18;

    protected override AnimationClip Build(RecipeContext context)
    {
        var clip = BodyClip.Record(Round, WrapMode.Loop, time => PoseAt(time / Round)).Travel(time => new Vector3(0, 0, time * Speed));
        clip.Call(ClipEvents.Step(0.02f * Round, "left")).Call(ClipEvents.Step(0.52f * Round, "right"));
        return clip.ToClip();
    }

    /// <summary>How much the gait is a run: 0 for walking, 1 for running.</summary>
    private float Flight => Math.Clamp((0.6f - Stance) / 0.25f, 0, 1);

    /// <summary>Returns the pose at a phase of the cycle. The left foot lands at 0, the right one at 0.5.</summary>
    private BodyPose PoseAt(float share)
    {
        // When walking, the body is lowest as a foot touches the ground; when running, it is lowest above the foot and highest in the air.
        float middle = Stance / 2, lowest = Mathx.Lerp(0.06f, middle, Flight);
        return new BodyPose
        {
            Hips = new Vector3(-Mathx.Lerp(0.028f, 0.012f, Flight) * Cycle.Wave(share, middle), -Sink - (Bob * Cycle.Wave(share * 2, lowest * 2)), 0),
            Pelvis = new Vector3(Lean * 0.5f, Mathx.Lerp(7, 10, Flight) * Cycle.Wave(share, 0.02f), -4 * Cycle.Wave(share, middle * 0.7f)),
            Waist = new Vector3(Lean * 0.4f, -7 * Cycle.Wave(share, 0.04f), 2.5f * Cycle.Wave(share, middle * 0.8f)),
            Chest = new Vector3((Lean * 0.3f) + (1.5f * Cycle.Wave(share * 2, lowest * 2)), -Mathx.Lerp(6, 12, Flight) * Cycle.Wave(share, 0.07f), 1.5f * Cycle.Wave(share, middle)),
            Neck = new Vector3(-Lean * 0.4f, Mathx.Lerp(3, 5, Flight) * Cycle.Wave(share, 0.07f), 0),
            Head = new Vector3((-Lean * 0.4f) - (1.5f * Cycle.Wave(share * 2, (lowest * 2) + 0.15f)), Mathx.Lerp(3, 4, Flight) * Cycle.Wave(share, 0.07f), 0),
            LeftFoot = FootAt(Cycle.Wrap(share), -1),
            RightFoot = FootAt(Cycle.Wrap(share + 0.5f), 1),
            LeftArm = ArmAt(share),
            RightArm = ArmAt(share + 0.5f),
        };
    }

    /// <summary>Returns the pose of a foot: from phase 0 on it moves back with the ground, from heel to toe, then it swings forward.</summary>
    private FootPose FootAt(float share, float side)
    {
        float step = Speed * Round * Stance, front = step * Mathx.Lerp(0.5f, 0.36f, Flight);
        float strike = Mathx.Lerp(-20, -6, Flight), push = Mathx.Lerp(48, 62, Flight);
        var place = new Vector3(side * Mathx.Lerp(0.075f, 0.05f, Flight), 0, 0);
        if (share < Stance)
        {
            float over = share / Stance;
            place.Z = front - (step * over);
            float heel = (strike * (1 - Cycle.Rise(over, 0, 0.16f))) + (push * MathF.Pow(Math.Clamp((over - 0.5f) / 0.5f, 0, 1), 1.7f));
            return new FootPose(place, heel);
        }

        float swing = (share - Stance) / (1 - Stance);
        place.Z = Swing(front - step, front, -Speed * Round * (1 - Stance), swing);
        place.Y = Lift * MathF.Sin(MathF.PI * MathF.Pow(swing, Mathx.Lerp(0.8f, 0.7f, Flight)));
        float folded = Mathx.Lerp(push + 8, push + 25, Flight);
        float turn = swing < 0.2f ? Mathx.Lerp(push, folded, Cycle.Rise(swing, 0, 0.2f)) : Mathx.Lerp(folded, strike, Cycle.Rise(swing, 0.2f, 0.95f));
        return new FootPose(place, turn, Toes: 12 * Cycle.Bump(swing, 0, 0.6f));
    }

    /// <summary>Returns the pose of an arm: it swings opposite to its leg and a little later, with the hand lagging behind.</summary>
    private ArmPose ArmAt(float share)
    {
        float swing = Cycle.Wave(share, 0.54f);
        return new ArmPose(
            Mathx.Lerp(4, -6, Flight) + (ArmSwing * swing), Mathx.Lerp(8, 11, Flight), Elbow + (Mathx.Lerp(9, 12, Flight) * Cycle.Wave(share, 0.6f)), Mathx.Lerp(6, 12, Flight),
            new Vector3(-8 * Cycle.Wave(share, 0.72f), 0, 0));
    }

    /// <summary>
    /// Interpolates the position of a foot in the air. At both ends, the foot moves as fast as the ground, so that it doesn't slide.
    /// </summary>
    /// <param name="slope">The distance that the ground moves relative to the body during the swing, in metres; negative for backwards.</param>
    /// <param name="t">The progress from 0 to 1.</param>
    private static float Swing(float from, float to, float slope, float t)
    {
        float t2 = t * t, t3 = t2 * t;
        return (from * ((2 * t3) - (3 * t2) + 1)) + (to * ((3 * t2) - (2 * t3))) + (slope * (t3 - (2 * t2) + t)) + (slope * (t3 - t2));
    }
}
