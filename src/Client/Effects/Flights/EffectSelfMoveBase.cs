namespace KX.Game;

/// <summary>Base class of projectiles: effects that fly, and may explode near a target or when their time is over.</summary>
[Exposed]
public class EffectSelfMoveBase : Behaviour, ITargetedEffect, IResettableEffect
{
    // ---- Set by the prefab -----------------------------------------------------------------------------------

    /// <summary>The object that flies. A group of projectiles consists of copies of it.</summary>
    [Exposed] public Transform? effectTra;

    /// <summary>The explosion, hidden during the flight.</summary>
    [Exposed] public GameObject? bombObj;

    /// <summary>The maximum flight time in seconds.</summary>
    [Exposed] public float durationTime = 1;

    /// <summary>The delay of <see cref="overCallback"/> in seconds. Begins at the end of <see cref="durationTime"/>, not at the explosion.</summary>
    [Exposed] public float bombDurationTime = 0.3f;

    /// <summary>The distance from the target at which the projectile explodes.</summary>
    [Exposed] public float bombDis = 1.5f;

    /// <summary>Whether the projectile explodes when <see cref="durationTime"/> is over, wherever it is then.</summary>
    [Exposed] public bool isAutoBomb;

    /// <summary>Whether the projectile disappears when <see cref="durationTime"/> is over.</summary>
    [Exposed] public bool isAutoCloseEff = true;

    /// <summary>Whether the projectile explodes as soon as it is within <see cref="bombDis"/> of its target.</summary>
    [Exposed] public bool isNeedTargetBomb = true;

    [Exposed] public bool isOpenSetStartOffset;
    [Exposed] public Vector3 startOffset;

    /// <summary>Whether the projectile flies to a bone of its target, instead of to the target's position.</summary>
    [Exposed] public bool isOpenFindBone;

    [Exposed] public ZhangXinLeiBoneNameType startBoneNameType;
    [Exposed] public ZhangXinLeiBoneNameType targetBoneNameType;

    /// <summary>Only stored, for scripts: the flight doesn't start at this bone.</summary>
    [Exposed] public string startBoneName = "";
    [Exposed] public string targetBoneName = "";
    [Exposed] public ZhangXinLeiBoneNameType deafultStartBoneNameType = ZhangXinLeiBoneNameType.Hp_ZhangXinLeiEffect;
    [Exposed] public ZhangXinLeiBoneNameType defaultTargetBoneNameType = ZhangXinLeiBoneNameType.Hp_ZhangXinLeiEffect;
    [Exposed] public string defaultStartBoneName = "";
    [Exposed] public string defaultTargetBoneName = "";

    // ---- Set by the caller that plays it ---------------------------------------------------------------------

    [Exposed, Runtime] public Transform? target;

    /// <summary>Takes a position as x, y and z, and returns the height of the ground there.</summary>
    [Exposed, Runtime] public Func<float, float, float, float>? getMapHeightFunc;

    /// <summary>Called at the end of the effect, and again in each frame until it is disabled.</summary>
    [Exposed, Runtime] public Action? overCallback;

    /// <summary>The kind of projectile, set by subclasses: 1 bounces, 2 is a volley, 3 is launched by an animation, 4 is a group.</summary>
    [Exposed, Runtime] public int type;

    // ---- State -----------------------------------------------------------------------------------------------

    protected double bombTime;
    protected float curBombTime;
    protected bool isBomb;
    protected bool isShowOver;

    /// <summary>Whether an explosion near the target appears half-way between it and the projectile, instead of at the projectile.</summary>
    protected bool isUseHalfBombDis = true;

    /// <summary>Whether <see cref="bombDis"/> applies already. False while an animation still launches the projectile.</summary>
    protected bool isStartCalcBomb = true;

    [Exposed]
    public virtual void OnAwake()
    {
    }

    [Exposed]
    public virtual void OnSelfEnable()
    {
        isBomb = false;
        BeginShow();
        if (effectTra) effectTra.GameObject.SetActive(true);
    }

    [Exposed]
    public virtual void OnSelfUpdate()
    {
        if (isStartCalcBomb && isNeedTargetBomb && !isBomb && target && effectTra && Vector3.Distance(effectTra.Position, target.Position) <= bombDis)
            Bomb(isUseHalfBombDis ? (effectTra.Position + target.Position) / 2 : effectTra.Position);
        if (Time.GameTime < bombTime) return;
        if (!isBomb)
        {
            if (isAutoBomb) Bomb(GetEffectPos());
            if (isAutoCloseEff && effectTra) effectTra.GameObject.SetActive(false);
        }

        isShowOver = true;
        CountAfterShow();
    }

    /// <summary>Resets the target and <see cref="overCallback"/> if the effect has ended. An effect that is only hidden keeps them.</summary>
    [Exposed]
    public virtual void OnSelfDisable() => IResettableEffect.OnDisabled(this);

    [Exposed]
    public virtual void OnSelfDestroy()
    {
    }

    /// <summary>Hides the projectile and shows its explosion at a position in world space. Only the first call of a flight has an effect.</summary>
    [Exposed]
    public void Bomb(Vector3 position)
    {
        if (isBomb) return;
        isBomb = true;
        if (effectTra) effectTra.GameObject.SetActive(false);
        if (!bombObj) return;
        bombObj.Transform.Position = position;
        bombObj.SetActive(true);
    }

    [Exposed] public Vector3 GetEffectPos() => effectTra ? effectTra.Position : Transform.Position;

    [Exposed] public bool IsWeaponBone(string boneName) => MountPoints.IsWeaponBone(boneName);

    [Exposed] public string GetDefaultBoneName() => MountPoints.Default;

    protected void BeginShow()
    {
        (isShowOver, curBombTime, bombTime) = (false, 0, Time.GameTime + durationTime);
        if (bombObj) bombObj.SetActive(false);
    }

    /// <summary>
    /// Counts the time since the flight ended, and calls <see cref="overCallback"/> in each frame after <see cref="bombDurationTime"/>. Must be the
    /// last step of a frame, since the callback may play the effect again.
    /// </summary>
    protected void CountAfterShow()
    {
        curBombTime += Time.DeltaTime;
        if (curBombTime >= bombDurationTime) overCallback?.Invoke();
    }

    protected override void OnAdded()
    {
        if (isOpenFindBone)
        {
            startBoneName = MountPoints.GetName(startBoneName, startBoneNameType);
            targetBoneName = MountPoints.GetName(targetBoneName, targetBoneNameType);
            defaultStartBoneName = MountPoints.GetName(defaultStartBoneName, deafultStartBoneNameType);
            defaultTargetBoneName = MountPoints.GetName(defaultTargetBoneName, defaultTargetBoneNameType);
        }

        OnAwake();
    }

    protected override void OnEnable() => OnSelfEnable();

    protected override void OnFrame() => OnSelfUpdate();

    void IResettableEffect.ResetState() => (target, overCallback) = (null, null);

    protected override void OnDisable() => OnSelfDisable();

    protected override void OnDestroy() => OnSelfDestroy();
}
