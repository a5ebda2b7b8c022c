using Engine.Animation;

namespace KX.Game;

/// <summary>
/// A projectile that is moved by an animation at first, and then flies to its target. It explodes early if the animation carries it past the
/// target.
/// </summary>
[Exposed]
public class AKaMoSi : EffectSelfMoveBase
{
    /// <summary>Seconds of the animation, before the projectile flies to its target.</summary>
    public float startCtrlTime = 0.4f;

    /// <summary>The maximum duration of the flight after the animation, in seconds. The projectile speeds up to reach its target by then.</summary>
    public float flyToTargetTime = 0.2f;
    public Vector3 targetOffset;
    public ClipPlayer? animation;

    [Runtime] public bool needCloseAnim;
    [Runtime] public bool isFly;
    [Runtime] public Vector3 startPos;

    private float curTime;

    public override void OnAwake() => (type, isUseHalfBombDis) = (3, false);

    public override void OnSelfEnable()
    {
        base.OnSelfEnable();
        (isStartCalcBomb, curTime, needCloseAnim, isFly) = (false, 0, true, false);
        if (animation) animation.Enabled = true;
        startPos = Transform.Position;
    }

    public override void OnSelfUpdate()
    {
        base.OnSelfUpdate();
        if (isShowOver || !effectTra) return;
        curTime += Time.DeltaTime;
        if (needCloseAnim) Launch(effectTra);
        else if (isFly) Fly(effectTra);
    }

    public override void OnSelfDisable()
    {
        base.OnSelfDisable();
        if (effectTra) effectTra.LocalPosition = default;
    }

    private void Launch(Transform effect)
    {
        if (curTime >= startCtrlTime)
        {
            if (animation) animation.Enabled = false;
            (curTime, needCloseAnim, isFly, isStartCalcBomb) = (0, false, true, true);
        }
        else if (target && HasPassed(effect.Position, target.Position))
        {
            End(effect.Position);
        }
    }

    private bool HasPassed(Vector3 place, Vector3 goal)
    {
        var way = goal - startPos;
        return Vector3.Dot(place - startPos, way) >= way.LengthSquared();
    }

    private void Fly(Transform effect)
    {
        if (!target)
        {
            isFly = false;
            if (isAutoBomb) Bomb(effect.Position);
            isShowOver = true;
            effect.GameObject.SetActive(false);
            return;
        }

        var aim = target.TransformPoint(targetOffset);
        float progress = flyToTargetTime > 0 ? curTime / flyToTargetTime : 1;
        effect.Position = Vector3.Lerp(effect.Position, aim, MathF.Min(progress, 1));
        if (progress > 1 || Vector3.Distance(effect.Position, aim) < 0.1f) End(effect.Position);
    }

    private void End(Vector3 place)
    {
        Bomb(place);
        isShowOver = true;
        if (effectTra) effectTra.GameObject.SetActive(false);
    }
}

/// <summary>Activates a list of objects and resets their local positions, each time it is enabled.</summary>
public class AKaMoSi_Ctrl : Behaviour
{
    public List<GameObject> objs = [];

    protected override void OnEnable()
    {
        foreach (var piece in objs)
        {
            piece.SetActive(true);
            piece.Transform.LocalPosition = default;
        }
    }
}
