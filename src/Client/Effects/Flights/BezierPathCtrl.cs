using Addons.Tweens;

namespace KX.Game;

/// <summary>Throws something in an arc to a target or a place, where it bursts.</summary>
public class BezierPathCtrl : Behaviour, ITargetedEffect, IResettableEffect
{
    /// <summary>Seconds on the way.</summary>
    public float flyTime = 2;

    /// <summary>What flies.</summary>
    public Transform? flyEffect;

    /// <summary>What is seen where it comes down.</summary>
    public GameObject? bombEffect;

    /// <summary>So long what flew is still seen after that.</summary>
    public float delayHideFlyEffectTime = 0.5f;

    /// <summary>Flies as soon as it is there. Others wait for <see cref="SetFly"/>.</summary>
    public bool isAutoFly = true;

    /// <summary>The top of the arc is in its middle, so high above both ends. Otherwise <see cref="centerOffsetPos"/> says where.</summary>
    public bool isAvgCenterPos = true;
    public float avgHeight = 2;
    public Vector3 centerOffsetPos;

    /// <summary>Of how many straight pieces the arc is made.</summary>
    public int segmentNum = 10;
    public Vector3 startOffset;

    [Runtime] public Transform? target;

    /// <summary>Where it goes without a target.</summary>
    public Vector3 targetPos;

    /// <summary>Hears when it has come down.</summary>
    [Runtime] public Action? action;

    [Runtime] public Vector3 startPos;
    [Runtime] public Vector3 centerPos;
    [Runtime] public Vector3[] paths = [];
    [Runtime] public PathTween? tween;
    [Runtime] public float curHideTime;
    [Runtime] public bool isStartHide;

    /// <summary>Throws it now, from where it is.</summary>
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
