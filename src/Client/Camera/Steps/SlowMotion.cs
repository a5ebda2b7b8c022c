using Scripting;

namespace KX.Game;

/// <summary>Slow motion in which the camera looks at a position and turns by an angle. The hero can't move until the end.</summary>
internal sealed class SlowMotion(CameraGoal aim, Follow follow) : ICameraStep, IDisposable
{
    private Vector3 target;
    private float time, duration, angle;
    private IHero? held;

    public bool timeScaleMode { get; private set; }

    public void Start(LuaTable? table, IHero? hero)
    {
        if (table is null) return;
        float timeScale = table.Get("timeScale", 0.1f);
        duration = table.Get("duration", 0.5f);
        // With a time scale of 0 it would never end. Without a duration there is nothing to do.
        if (timeScale <= 0 || !(duration > 0)) return;
        var position = table.Get<Vector4>("position");
        (target, angle) = (new Vector3(position.X, position.Y, position.Z), table.Get("angle", 10f));
        (time, timeScaleMode) = (0, true);
        Time.TimeScale = timeScale;
        held = hero;
        held?.LockMove(true);
    }

    public bool Take(ref CameraShot shot, in CameraFrame frame)
    {
        if (!timeScaleMode) return false;
        // Turns from the current yaw, which scripts may set meanwhile.
        float step = MathF.Min(frame.Seconds, duration - time);
        time += frame.Seconds;
        aim.Yaw -= step / duration * angle;
        shot.Rotation = aim.targetRotation;
        shot.Target = Vector3.Lerp(shot.Target, target, MathF.Min(follow.delaySpeed * 15 * frame.Seconds, 1));
        shot.Lag = shot.Target - frame.LookAt;
        if (time >= duration) Dispose();
        return true;
    }

    /// <summary>Ends the slow motion, if there is one: restores normal time, and lets the hero move again.</summary>
    public void Dispose()
    {
        if (!timeScaleMode) return;
        timeScaleMode = false;
        Time.TimeScale = 1;
        held?.LockMove(false);
        held = null;
    }
}
