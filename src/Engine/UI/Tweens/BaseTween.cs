namespace Engine.UI.Tweens;

/// <summary>The base of components that move, turn, size or colour their object over time.</summary>
[Exposed]
public abstract class BaseTween : Behaviour
{
    /// <summary>The running change, or the last one.</summary>
    protected Tweener? tweener;

    /// <summary>What ran when the component was disabled.</summary>
    private Tweener? interrupted;

    [Exposed, Stored] public TweenStyle style { get; set; }

    [Exposed, Stored] public float duration { get; set; } = 1;

    [Exposed, Stored] public float delay { get; set; }

    /// <summary>How many times it runs; 0 takes what the style says.</summary>
    [Exposed, Stored] public int loop { get; set; }

    /// <summary>The way over the time, both 0 to 1; without keys it starts and ends softly.</summary>
    [Exposed, Stored] public AnimationCurve curve { get; set; } = new();

    [Exposed, Stored] public TweenClock updateType { get; set; }

    /// <summary>Plays whenever the object becomes active.</summary>
    [Exposed, Stored] public bool playOnEnable { get; set; } = true;

    /// <summary>Keeps out of the hands of the button above.</summary>
    [Exposed, Stored] public bool ignoreAutoTween { get; set; }

    [Exposed] public Action? actionFinished { get; set; }

    protected RectTransform RectTransform => (RectTransform)Transform;

    [Exposed]
    public virtual void PauseTween()
    {
        interrupted = null;
        if (tweener is not null) tweener.IsPaused = true;
        if (NeedReset()) ResetTween();
    }

    /// <summary>Plays from the start.</summary>
    [Exposed]
    public virtual void Play()
    {
        PauseTween();
        BegainPlay();
    }

    /// <summary>Builds the change and starts it.</summary>
    protected virtual void BegainPlay()
    {
        tweener?.Stop();
        interrupted = null;
        int loops = loop > 0 ? loop : style == TweenStyle.Once ? 1 : 0;
        tweener = Tweener.Start(this, duration, Apply, Shape, delay, loops, style == TweenStyle.PingPong, updateType);
        tweener.Completed = () => actionFinished?.Invoke();
    }

    /// <summary>Brings the object back to where it starts from.</summary>
    [Exposed]
    public virtual void ResetTween()
    {
    }

    protected virtual bool NeedReset() => style != TweenStyle.PingPong;

    /// <summary>Shows a share of the way: 0 at the start, 1 at the end, and beyond where the curve goes there.</summary>
    protected abstract void Apply(float share);

    protected internal override void OnEnable()
    {
        if (playOnEnable) Play();
        else if (interrupted is not null) interrupted.IsPaused = false;
        interrupted = null;
    }

    /// <summary>A running tween waits until the component is enabled again: whoever waits for its end would wait for ever.</summary>
    protected internal override void OnDisable()
    {
        if (tweener is not { IsRunning: true, IsPaused: false }) return;
        interrupted = tweener;
        tweener.IsPaused = true;
    }

    private float Shape(float time) => curve.Length > 0 ? curve.Evaluate(time) : Ease.InOut(time);
}

/// <summary>A tween between two vectors: places, angles or scales.</summary>
[Exposed]
public abstract class VectorTween : BaseTween
{
    [Exposed, Stored] public Vector3 from { get; set; }

    [Exposed, Stored] public Vector3 to { get; set; }

    [Exposed]
    public override void ResetTween() => Apply(0);

    protected Vector3 At(float share) => from + ((to - from) * share);
}
