namespace Framework;

/// <summary>A timeline that leaves its last values behind, and brings the first ones back when it is switched off.</summary>
public abstract class CustomPlayValues : WaitAgaindUpdate
{
    public override void AgainPlay()
    {
        base.AgainPlay();
        // It may wait there first.
        SetValue(0, isOnDisable: false);
        OnUpdate(0);
    }

    public override void Run() => SetValue(ShareOfAll, isOnDisable: false);

    public override void End() => Leave(1);

    /// <param name="t">How far the play is, from 0 to 1; it grows on from run to run.</param>
    /// <param name="isOnDisable">No more follow.</param>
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
