namespace KX.Game;

/// <summary>Moves and rotates its object at a constant speed, or lets it oscillate.</summary>
public class MotionTransform : Behaviour
{
    /// <summary>Seconds from enabling the object until it appears.</summary>
    public float delayTime;

    /// <summary>Seconds from enabling the object until it is hidden or, without a parent, destroyed; 0 for never.</summary>
    public float lifeTime;

    /// <summary>The speed in units per second, along the local axes.</summary>
    public Vector3 moveSpeed;

    /// <summary>The speed in degrees per second, about the local axes.</summary>
    public Vector3 rotateSpeed;

    /// <summary>The amplitude of an oscillation around the parent; (0, 0, 0) for none. Replaces the movement by <see cref="moveSpeed"/>.</summary>
    public Vector3 sinRange;
    /// <summary>The angular frequency of the oscillation, in radians per second.</summary>
    public float frequency = 5;

    private readonly List<Behaviour> stopped = [];
    private readonly List<GameObject> hidden = [];
    private EffectClock age;
    private bool isShown = true;

    // The object's position and rotation before the movement, in local space.
    private Vector3 startPosition;
    private Quaternion startRotation;

    protected override void OnEnable()
    {
        (startPosition, startRotation) = (Transform.LocalPosition, Transform.LocalRotation);
        age.Begin(delayTime);
        if (delayTime > 0) Hide();
    }

    protected override void OnDisable()
    {
        (Transform.LocalPosition, Transform.LocalRotation) = (startPosition, startRotation);
        Show();
    }

    protected override void OnFrame()
    {
        age.Advance();
        if (lifeTime > 0 && age.Seconds + delayTime >= lifeTime)
        {
            // A child is only hidden, since it is needed again with its parent.
            if (Transform.Parent) Hide();
            else Destroy(GameObject);
            return;
        }

        if (age.Seconds < 0) return;
        Show();
        if (moveSpeed != default) Transform.Translate(moveSpeed * Time.DeltaTime);
        if (rotateSpeed != default) Transform.LocalRotation *= Mathx.Euler(rotateSpeed * Time.DeltaTime);
        if (sinRange != default) Transform.LocalPosition = (float)Math.Sin(Time.GameTime * frequency) * sinRange;
    }

    /// <summary>Hides the object by disabling its children and its other components. This component stays enabled, to show them again.</summary>
    private void Hide()
    {
        if (!isShown) return;
        isShown = false;
        GameObject.GetComponents(stopped);
        stopped.RemoveAll(static one => one is MotionTransform || !one.Enabled);
        foreach (var one in stopped) one.Enabled = false;
        for (int i = 0; i < Transform.ChildCount; i++)
            if (Transform.GetChild(i).GameObject is { ActiveSelf: true } child) hidden.Add(child);
        foreach (var child in hidden) child.SetActive(false);
    }

    private void Show()
    {
        if (isShown) return;
        isShown = true;
        foreach (var one in stopped)
            if (one) one.Enabled = true;
        foreach (var child in hidden)
            if (child) child.SetActive(true);
        stopped.Clear();
        hidden.Clear();
    }
}

/// <summary>Animates the scale of its object by curves.</summary>
public class ScaleCurve : Behaviour
{
    public AnimationCurve x = new();
    public AnimationCurve y = new();
    public AnimationCurve z = new();

    /// <summary>The duration of the curves, in seconds.</summary>
    public float constTime = 1;
    public float multi = 1;

    private float time;

    protected override void OnEnable()
    {
        time = 0;
        Show();
    }

    protected override void OnFrame()
    {
        time += Time.DeltaTime;
        Show();
    }

    private void Show()
    {
        float progress = constTime > 0 ? time / constTime : 1;
        Transform.LocalScale = multi * new Vector3(x.Evaluate(progress), y.Evaluate(progress), z.Evaluate(progress));
    }
}
