using Addons.Tweens;

namespace KX.Game;

/// <summary>
/// A projectile that flies along a Bézier curve to a position, or to where its target is at the launch, and explodes there.
/// </summary>
public class BezierPathCtrl : Behaviour, ITargetedEffect, IResettableEffect
{
    /// <summary>The flight time in seconds.</summary>
    public float flyTime = 2;

    /// <summary>The object that flies along the curve.</summary>
    public Transform? flyEffect;

    /// <summary>The explosion at the end of the path.</summary>
    public GameObject? bombEffect;

    /// <summary>How long the projectile is still visible after its impact, in seconds.</summary>
    public float delayHideFlyEffectTime = 0.5f;

    /// <summary>Whether the projectile flies as soon as it is enabled, without <see cref="SetFly"/>.</summary>
    public bool isAutoFly = true;

    /// <summary>
    /// Whether the control point of the curve is <see cref="avgHeight"/> above the midpoint between start and end. Otherwise it is at
    /// <see cref="centerOffsetPos"/>, in the local space of the projectile.
    /// </summary>
    public bool isAvgCenterPos = true;
    public float avgHeight = 2;
    public Vector3 centerOffsetPos;

    /// <summary>The number of straight segments of the curve.</summary>
    public int segmentNum = 10;
    public Vector3 startOffset;

    [Runtime] public Transform? target;

    /// <summary>The end of the path in world space if there is no <see cref="target"/>.</summary>
    public Vector3 targetPos;

    /// <summary>Called at the impact, also if the effect is disabled during the flight.</summary>
    [Runtime] public Action? action;

    [Runtime] public Vector3 startPos;
    [Runtime] public Vector3 centerPos;
    [Runtime] public Vector3[] paths = [];
    [Runtime] public PathTween? tween;
    [Runtime] public float curHideTime;
    [Runtime] public bool isStartHide;

    /// <summary>Launches the projectile from its current position, even if it is still flying.</summary>
    public void SetFly()
    {
        if (!flyEffect) return;
        tween ??= new PathTween(flyEffect) { Completed = OnArrived };
        tween.Stop();
        (isStartHide, curHideTime) = (false, 0);
        if (bombEffect) bombEffect.SetActive(false);

        startPos = flyEffect.TransformPoint(startOffset);
        var end = target ? target.Position : targetPos;
        centerPos = isAvgCenterPos ? ((end + startPos) / 2) + new Vector3(0, avgHeight, 0) : flyEffect.TransformPoint(centerOffsetPos);
        if (paths.Length != segmentNum + 1) paths = new Vector3[Math.Max(segmentNum, 1) + 1];
        BezierUtil.Sample(paths, startPos, centerPos, end);
        flyEffect.GameObject.SetActive(true);
        tween.Start(paths, flyTime);
    }

    protected override void OnEnable()
    {
        if (isAutoFly) SetFly();
    }

    protected override void OnFrame()
    {
        tween?.Advance(Time.DeltaTime);
        if (!isStartHide || !flyEffect) return;
        curHideTime += Time.DeltaTime;
        if (curHideTime <= delayHideFlyEffectTime) return;
        isStartHide = false;
        flyEffect.GameObject.SetActive(false);
        flyEffect.LocalPosition = default;
    }

    void IResettableEffect.ResetState() => (target, action) = (null, null);

    protected override void OnDisable()
    {
        tween?.Stop(complete: true);
        if (flyEffect) flyEffect.LocalPosition = default;
        if (bombEffect)
        {
            bombEffect.SetActive(false);
            bombEffect.Transform.LocalPosition = default;
        }

        IResettableEffect.OnDisabled(this);
    }

    private void OnArrived()
    {
        if (bombEffect && flyEffect)
        {
            bombEffect.Transform.Position = flyEffect.Position;
            bombEffect.SetActive(true);
        }

        isStartHide = true;
        action?.Invoke();
    }
}
