namespace KX.Game;

/// <summary>Moves, sizes and turns its object by curves over a short life.</summary>
/// <remarks>It goes on in fixed steps. Between two of them it is shown as far along as the frame is, or it would stutter.</remarks>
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

    /// <summary>Its curves count whole turns.</summary>
    public bool useRotate;
    public Vector3 initEuler;
    public AnimationCurve Rotate_X = new();
    public AnimationCurve Rotate_Y = new();
    public AnimationCurve Rotate_Z = new();

    private float wait;
    private float timeDuration;
    private bool playing;

    protected override void OnEnable()
    {
        Restart();
        wait = delay;
        Show(0);
    }

    protected override void OnFixedStep()
    {
        if (!playing) return;
        if (wait > 0)
        {
            wait -= Time.FixedStep;
        }
        else if (timeDuration < lifeTime)
        {
            timeDuration += Time.FixedStep;
        }
        else if (looping)
        {
            Restart();
        }
        else
        {
            // A slow frame may have run several steps, and not have shown the last of the way.
            playing = false;
            Show(1);
        }
    }

    protected override void OnFrame()
    {
        if (playing && wait <= 0) Show(lifeTime > 0 ? MathF.Min((timeDuration + (Time.StepFraction * Time.FixedStep)) / lifeTime, 1) : 1);
    }

    private void Restart()
    {
        Transform.LocalPosition = initPos;
        Transform.LocalEulerAngles = initEuler;
        (timeDuration, playing) = (0, true);
    }

    private void Show(float t)
    {
        if (useTranslate) Transform.LocalPosition = initPos + At(Translate_X, Translate_Y, Translate_Z, t);
        if (useScale) Transform.LocalScale = initScale * At(Scale_X, Scale_Y, Scale_Z, t);
        if (useRotate) Transform.LocalEulerAngles = initEuler + (360 * At(Rotate_X, Rotate_Y, Rotate_Z, t));
    }

    private static Vector3 At(AnimationCurve x, AnimationCurve y, AnimationCurve z, float t) => new(x.Evaluate(t), y.Evaluate(t), z.Evaluate(t));
}
