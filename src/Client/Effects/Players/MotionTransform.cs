namespace KX.Game;

/// <summary>Moves and turns its object evenly, or lets it sway.</summary>
public class MotionTransform : Behaviour
{
    /// <summary>Seconds until it is seen, and until it is gone for good; 0 for none.</summary>
    public float delayTime;
    public float lifeTime;

    /// <summary>Units and degrees a second, as the object itself looks.</summary>
    public Vector3 moveSpeed;
    public Vector3 rotateSpeed;

    /// <summary>How far it sways to each side of its parent's place.</summary>
    public Vector3 sinRange;
    public float frequency = 5;

    /// <summary>Where it sets out.</summary>
    private Vector3 place;
    private Quaternion turn;

    protected override void OnAdded()
    {
        if (lifeTime > 0) EngineObject.Destroy(GameObject, lifeTime);
        if (delayTime <= 0) return;
        GameObject.SetActive(false);
        After(delayTime, () => GameObject.SetActive(true));
    }

    protected override void OnEnable() => (place, turn) = (Transform.LocalPosition, Transform.LocalRotation);

    protected override void OnDisable() => (Transform.LocalPosition, Transform.LocalRotation) = (place, turn);

    protected override void OnFrame()
    {
        if (moveSpeed != default) Transform.Translate(moveSpeed * Time.DeltaTime);
        if (rotateSpeed != default) Transform.LocalRotation *= Mathx.Euler(rotateSpeed * Time.DeltaTime);
        if (sinRange != default) Transform.LocalPosition = (float)Math.Sin(Time.GameTime * frequency) * sinRange;
    }
}

/// <summary>Sizes its object by curves.</summary>
public class ScaleCurve : Behaviour
{
    public AnimationCurve x = new();
    public AnimationCurve y = new();
    public AnimationCurve z = new();

    /// <summary>Seconds that the curves take.</summary>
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
        float share = constTime > 0 ? time / constTime : 1;
        Transform.LocalScale = multi * new Vector3(x.Evaluate(share), y.Evaluate(share), z.Evaluate(share));
    }
}
