namespace KX.Game;

/// <summary>Changes the look-at height, the field of view and the roll of the camera during flight.</summary>
internal sealed class FlightView(CameraGoal aim, ViewValues view, ViewModes modes, Follow follow) : ICameraStep
{
    /// <summary>Seconds from the start of a flight until the camera looks higher and <see cref="AlignWithHero"/> is called.</summary>
    private const float enterFlyTargetYWait = 0.9f;

    /// <summary>The factor by which the camera's look-at height is multiplied in flight.</summary>
    private const float flyTargetYRatio = 1.3f;

    // How fast the look-at height, the roll and the field of view change: the fraction of the remaining change in each thirtieth of a second.
    private const float flyTargetYLerp = 0.2f;
    private const float flyZLerp = 0.1f;
    private const float revertBoostFOVSpeed = 0.16f;

    /// <summary>The camera's roll in a turn: degrees for each degree that it turns in a thirtieth of a second.</summary>
    private const float flyZRotate = 1;

    private float? noFlyDelay;
    private float wait;
    private float targetRotateZ;
    private bool changesHeight, alignsAfterWait;
    private float flyTargetY;

    private bool enterFOVLerp, exitFOVLerp;
    private float? enterFOVVal;
    private float enterFOVTime;

    /// <summary>The <see cref="Follow.delaySpeed"/> in flight without a boost.</summary>
    public float flyDelay { get; set; } = 7;

    /// <summary>The <see cref="Follow.delaySpeed"/> during a boost in flight.</summary>
    public float flyBoostDelay { get; set; } = 7;

    public void Start()
    {
        noFlyDelay ??= follow.delaySpeed;
        follow.delaySpeed = flyDelay;
        (wait, alignsAfterWait) = (enterFlyTargetYWait, true);
    }

    public void End(IHero? hero)
    {
        follow.delaySpeed = noFlyDelay ?? follow.delaySpeed;
        noFlyDelay = null;
        (targetRotateZ, wait, alignsAfterWait) = (0, 0, false);
        (flyTargetY, changesHeight) = (modes.luaTargetY, true);
        if (enterFOVLerp) WidenFieldOfView(false);
        hero?.ResetRotateStartCamera();
    }

    /// <summary>Sets the camera's goal to the hero's rotation, if the camera's direction steers the flight.</summary>
    public void AlignWithHero(IHero? hero)
    {
        if (hero is { isFly: true } && hero.IsAutoFly() && hero.positionAgent.OrNull() is { } agent) aim.targetRotation = agent.Rotation;
    }

    /// <summary>Turns the camera, and rolls it while it turns. In forward flight, only aligns it with the hero.</summary>
    /// <param name="pan">The yaw and the pitch to add in this frame, in degrees.</param>
    public void Turn(Vector2 pan, IHero? hero)
    {
        if (hero is not { isFly: true }) return;
        if (hero.IsInForwardFly())
        {
            AlignWithHero(hero);
            return;
        }

        aim.Turn(pan.Y, pan.X, view);
        if (pan == default) targetRotateZ = 0;
        else if (Time.DeltaTime > 0) targetRotateZ = pan.X / (Time.DeltaTime * 30) * flyZRotate;
    }

    public void SetBoost(bool boost) => follow.delaySpeed = boost ? flyBoostDelay : flyDelay;

    /// <summary>Widens the field of view at the start of a boost, or restores it.</summary>
    public void WidenFieldOfView(bool wide) => (enterFOVLerp, exitFOVLerp, enterFOVTime, enterFOVVal) = (wide, !wide, 0, null);

    public bool Take(ref CameraShot shot, in CameraFrame frame)
    {
        if (alignsAfterWait && (wait -= frame.Seconds) <= 0)
        {
            (flyTargetY, changesHeight, alignsAfterWait) = (modes.luaTargetY * flyTargetYRatio, true, false);
            AlignWithHero(frame.Hero);
        }

        if (changesHeight)
        {
            aim.targetY = Mathx.Lerp(aim.targetY, flyTargetY, Mathx.ShareOf(flyTargetYLerp, frame.Seconds));
            changesHeight = MathF.Abs(aim.targetY - flyTargetY) >= 0.01f;
        }

        shot.Roll = MathF.Abs(targetRotateZ - shot.Roll) < 0.01f ? targetRotateZ : Mathx.Lerp(shot.Roll, targetRotateZ, Mathx.ShareOf(flyZLerp, frame.Seconds));
        ChangeLens(ref shot, frame.Seconds);
        return false;
    }

    private void ChangeLens(ref CameraShot shot, float seconds)
    {
        var curve = view.Curves.enterBoostFOVCurve;
        if (enterFOVLerp && curve.Length > 0)
        {
            float start = enterFOVVal ??= shot.FieldOfView, first = curve.Evaluate(0), last = curve.Keys[^1].Value;
            enterFOVTime = MathF.Min(enterFOVTime + seconds, curve.Keys[^1].Time);
            // The curve is scaled to end at its last value from any start value.
            float scale = MathF.Abs(start - first) > 1 && last != first ? (last - start) / (last - first) : 1;
            shot.FieldOfView = start + ((curve.Evaluate(enterFOVTime) - first) * scale);
        }
        else if (exitFOVLerp)
        {
            shot.FieldOfView = Mathx.Lerp(shot.FieldOfView, aim.targetFOV, Mathx.ShareOf(revertBoostFOVSpeed, seconds));
            exitFOVLerp = MathF.Abs(shot.FieldOfView - aim.targetFOV) >= 0.01f;
        }
    }
}
