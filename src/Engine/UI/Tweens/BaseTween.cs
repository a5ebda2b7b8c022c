namespace Engine.UI.Tweens;

/// <summary>Base class of components that animate a property of their object.</summary>
[Exposed]
public abstract class BaseTween : Behaviour, IPooledComponent
{
    /// <summary>The running animation, or the last one.</summary>
    protected Tweener? tweener;

    /// <summary>The animation that was running when the component was disabled.</summary>
    private Tweener? interrupted;

    [Exposed, Stored] public TweenStyle style { get; set; }

    [Exposed, Stored] public float duration { get; set; } = 1;

    [Exposed, Stored] public float delay { get; set; }

    /// <summary>The number of runs; forwards and backwards count separately. With 0, <see cref="TweenStyle.Once"/> runs one time, and the other
    /// styles repeat endlessly.</summary>
    [Exposed, Stored] public int loop { get; set; }

    /// <summary>The progress over time, both 0 to 1. Without keys, it eases in and out.</summary>
    [Exposed, Stored] public AnimationCurve curve { get; set; } = new();

    [Exposed, Stored] public TweenClock updateType { get; set; }

    /// <summary>Whether the tween plays from the start whenever it is enabled.</summary>
    [Exposed, Stored] public bool playOnEnable { get; set; } = true;

    /// <summary>Whether a button with <see cref="Controls.UIButton.autoTween"/> leaves out this tween.</summary>
    [Exposed, Stored] public bool ignoreAutoTween { get; set; }

    [Exposed] public Action? actionFinished { get; set; }

    protected RectTransform RectTransform => (RectTransform)Transform;

    /// <summary>Stops the tween and, unless its style is <see cref="TweenStyle.PingPong"/>, resets the object to the animation's start.</summary>
    [Exposed]
    public virtual void PauseTween()
    {
        interrupted = null;
        if (tweener is not null) tweener.IsPaused = true;
        if (NeedReset()) ResetTween();
    }

    /// <summary>Plays the tween from the start, also when it is already running.</summary>
    [Exposed]
    public virtual void Play()
    {
        PauseTween();
        BegainPlay();
    }

    /// <summary>Starts a new animation. Called by <see cref="Play"/> after <see cref="PauseTween"/>.</summary>
    protected virtual void BegainPlay()
    {
        tweener?.Stop();
        interrupted = null;
        int loops = loop > 0 ? loop : style == TweenStyle.Once ? 1 : 0;
        tweener = Tweener.Start(this, duration, Apply, Shape, delay, loops, style == TweenStyle.PingPong, updateType);
        tweener.Completed = () => actionFinished?.Invoke();
    }

    /// <summary>Resets the object to the start of the animation. Doesn't stop a running tween.</summary>
    [Exposed]
    public virtual void ResetTween()
    {
    }

    protected virtual bool NeedReset() => style != TweenStyle.PingPong;

    /// <summary>Sets the animated property for a progress: 0 for the start, 1 for the end. The curve may also lead beyond both.</summary>
    protected abstract void Apply(float progress);

    protected internal override void OnEnable()
    {
        if (playOnEnable) Play();
        else if (interrupted is not null) interrupted.IsPaused = false;
        interrupted = null;
    }

    /// <summary>Pauses a running tween. When the component is enabled again, the tween continues, or restarts with <see cref="playOnEnable"/>.
    /// Until then, code that waits for its end keeps waiting.</summary>
    protected internal override void OnDisable()
    {
        if (tweener is not { IsRunning: true, IsPaused: false }) return;
        interrupted = tweener;
        tweener.IsPaused = true;
    }

    /// <summary>Drops an interrupted tween, so that it neither continues at the next use nor calls the previous user's function.</summary>
    void IPooledComponent.OnReturnedToPool()
    {
        interrupted?.Stop();
        interrupted = null;
        actionFinished = null;
    }

    private float Shape(float time) => curve.Length > 0 ? curve.Evaluate(time) : Ease.InOut(time);
}

/// <summary>Base class of tweens between two vectors: positions, angles or scales.</summary>
[Exposed]
public abstract class VectorTween : BaseTween
{
    [Exposed, Stored] public Vector3 from { get; set; }

    [Exposed, Stored] public Vector3 to { get; set; }

    [Exposed]
    public override void ResetTween() => Apply(0);

    protected Vector3 At(float progress) => from + ((to - from) * progress);
}
