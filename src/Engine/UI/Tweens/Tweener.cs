namespace Engine.UI.Tweens;

/// <summary>A running animation: calls a function once per frame with its eased progress, 0 at the start and 1 at the end.</summary>
[Exposed]
public sealed class Tweener : IWait
{
    private static readonly List<Tweener> running = [];

    private readonly EngineObject owner;
    private readonly Action<float> apply;
    private readonly float duration;
    private float time;
    private bool isOver;

    static Tweener() => GameLoop.Add(FramePhase.AfterFrame, AdvanceAll);

    private Tweener(EngineObject owner, float duration, Action<float> apply)
    {
        this.owner = owner;
        this.duration = duration;
        this.apply = apply;
    }

    public Func<float, float> Ease { get; init; } = Tweens.Ease.Out;

    /// <summary>The delay before the animation begins, in seconds.</summary>
    public float Delay { get; init; }

    /// <summary>The number of runs; forwards and backwards count separately. 0 repeats endlessly.</summary>
    public int Loops { get; init; } = 1;

    /// <summary>Whether every second run of the animation is backwards.</summary>
    public bool IsPingPong { get; init; }

    public TweenClock Clock { get; init; } = TweenClock.RealTime;

    /// <summary>Called when the animation reaches its end, by itself or by <see cref="Stop"/> with "complete".</summary>
    [Exposed] public Action? Completed { get; set; }

    [Exposed] public bool IsPaused { get; set; }

    [Exposed] public bool IsRunning => !isOver;

    bool IWait.KeepWaiting => !isOver;

    /// <summary>Starts an animation. Without a delay, its first state is applied at once. It ends early when its owner is destroyed.</summary>
    /// <param name="ease">The easing function; null for <see cref="Tweens.Ease.Out"/>.</param>
    /// <param name="loops">The number of runs; 0 repeats endlessly.</param>
    public static Tweener Start(EngineObject owner, float duration, Action<float> apply, Func<float, float>? ease = null, float delay = 0, int loops = 1,
        bool pingPong = false, TweenClock clock = TweenClock.RealTime)
    {
        var tweener = new Tweener(owner, duration, apply) { Ease = ease ?? Tweens.Ease.Out, Delay = delay, Loops = loops, IsPingPong = pingPong, Clock = clock };
        running.Add(tweener);
        if (delay <= 0) tweener.Show(0);
        return tweener;
    }

    /// <summary>Stops the animation.</summary>
    /// <param name="complete">Whether to apply the end and call <see cref="Completed"/>. Otherwise the current state remains.</param>
    [Exposed]
    public void Stop(bool complete = false)
    {
        if (isOver) return;
        if (complete) Finish();
        isOver = true;
    }

    private static void AdvanceAll()
    {
        int count = running.Count;
        for (int i = 0; i < count; i++)
        {
            try
            {
                running[i].Advance();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, running[i].owner);
            }
        }

        running.RemoveAll(static tweener => tweener.isOver);
    }

    private void Advance()
    {
        if (!owner) isOver = true;
        if (isOver || IsPaused) return;
        time += Clock == TweenClock.RealTime ? Time.UnscaledDeltaTime : Time.DeltaTime;
        if (time < Delay) return;

        float run = duration <= 0 ? Math.Max(Loops, 1) : (time - Delay) / duration;
        if (Loops > 0 && run >= Loops) Finish();
        else Show(run);
    }

    private void Finish()
    {
        isOver = true;
        Show(Math.Max(Loops, 1), atEnd: true);
        Completed?.Invoke();
    }

    private void Show(float run, bool atEnd = false)
    {
        int loop = atEnd ? (int)run - 1 : (int)run;
        float progress = atEnd ? 1 : run - loop;
        if (IsPingPong && (loop & 1) == 1) progress = 1 - progress;
        try
        {
            apply(Ease(progress));
        }
        catch (Exception exception)
        {
            isOver = true;
            Log.Exception(exception, owner);
        }
    }
}
