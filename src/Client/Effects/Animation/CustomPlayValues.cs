namespace Framework;

/// <summary>Base class of timelines that animate values. At the end, the last values stay; when it is disabled, the first ones apply again.</summary>
public abstract class CustomPlayValues : WaitAgaindUpdate
{
    public override void AgainPlay()
    {
        base.AgainPlay();
        // The first values also apply during the delay.
        SetValue(0, isOnDisable: false);
        OnUpdate(0);
    }

    public override void Run() => SetValue(ShareOfAll, isOnDisable: false);

    public override void End() => Leave(1);

    /// <summary>Applies the animated values at a time.</summary>
    /// <param name="t">The progress of all runs: 1 at the end of the first run, 2 at the end of the second.</param>
    /// <param name="isOnDisable">Whether the timeline stops: at its end, with a <paramref name="t"/> of 1, or because it is disabled, with 0.</param>
    protected abstract void SetValue(float t, bool isOnDisable);

    protected override void OnEnable() => AgainPlay();

    protected override void OnFrame() => OnUpdate(Time.DeltaTime);

    protected override void OnDisable() => Leave(0);

    private void Leave(float t)
    {
        SetValue(t, isOnDisable: true);
        isRun = false;
        SetTimeZero();
    }
}
