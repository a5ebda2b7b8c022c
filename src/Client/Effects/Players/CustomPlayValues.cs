namespace Framework;

/// <summary>A timeline that keeps its last values at the end, and restores the first ones when it is disabled.</summary>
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

    /// <param name="t">The progress from 0 to 1. It continues to grow with each repetition.</param>
    /// <param name="isOnDisable">Whether this is the last call.</param>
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
