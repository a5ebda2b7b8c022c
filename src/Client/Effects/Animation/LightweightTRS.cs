/*
 * Computes the object's pose in each frame from initial values and curves, which are sampled at
 * the share of the life time that has passed. Enabling shows the pose at share 0, and it stays
 * while the age is still negative during the delay. Without looping, the pose at share 1 is shown
 * once and then the updates stop.
 */
namespace KX.Game;

/// <summary>Animates the position, scale and rotation of its object by curves.</summary>
public class LightweightTRS : Behaviour
{
    public float lifeTime = 1;
    public float delay;
    public bool looping;

    public bool useTranslate;
    public Vector3 initPos;
    public AnimationCurve Translate_X = new();
    public AnimationCurve Translate_Y = new();
    public AnimationCurve Translate_Z = new();

    public bool useScale;
    public Vector3 initScale = Vector3.One;
    public AnimationCurve Scale_X = new();
    public AnimationCurve Scale_Y = new();
    public AnimationCurve Scale_Z = new();

    /// <summary>Whether curves animate the rotation, in full turns. Otherwise it is only set to <see cref="initEuler"/> at each start.</summary>
    public bool useRotate;
    public Vector3 initEuler;
    public AnimationCurve Rotate_X = new();
    public AnimationCurve Rotate_Y = new();
    public AnimationCurve Rotate_Z = new();

    private EffectClock age;
    private bool playing;

    protected override void OnEnable()
    {
        age.Begin(delay);
        playing = true;
        SetOut();
        Show(0);
    }

    protected override void OnFrame()
    {
        if (!playing) return;
        age.Advance();
        if (age.Seconds < 0) return;
        if (looping && age.TryRestart(lifeTime)) SetOut();
        // Decided before the pose is shown, so the frame that reaches the life time still shows
        // the end pose.
        playing = looping || age.Seconds < lifeTime;
        // With a life time of 2, an age of 0.5 samples the curves at 0.25. A life time of 0 gives
        // 1, without a division by zero.
        Show(age.Seconds < lifeTime ? age.Seconds / lifeTime : 1);
    }

    /// <summary>
    /// Position and rotation return to their initial values even if no curve drives them; the scale
    /// is left as it is.
    /// </summary>
    private void SetOut()
    {
        Transform.LocalPosition = initPos;
        Transform.LocalEulerAngles = initEuler;
    }

    private void Show(float t)
    {
        if (useTranslate) Transform.LocalPosition = initPos + At(Translate_X, Translate_Y, Translate_Z, t);
        if (useScale) Transform.LocalScale = initScale * At(Scale_X, Scale_Y, Scale_Z, t);
        // A curve value of 0.25 adds 90 degrees to the initial angle.
        if (useRotate) Transform.LocalEulerAngles = initEuler + (360 * At(Rotate_X, Rotate_Y, Rotate_Z, t));
    }

    private static Vector3 At(AnimationCurve x, AnimationCurve y, AnimationCurve z, float t) => new(x.Evaluate(t), y.Evaluate(t), z.Evaluate(t));
}
