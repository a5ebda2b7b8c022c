namespace KX.Game;

/// <summary>An effect that travels to a target and bursts there, or when its time is up.</summary>
[Exposed]
public class EffectSelfMoveBase : Behaviour, ITargetedEffect, IResettableEffect
{
    // ---- What content says -----------------------------------------------------------------------------------

    /// <summary>What travels.</summary>
    [Exposed] public Transform? effectTra;

    /// <summary>What is seen where it bursts.</summary>
    [Exposed] public GameObject? bombObj;

    /// <summary>Seconds on the way.</summary>
    [Exposed] public float durationTime = 1;

    /// <summary>Seconds after that until <see cref="overCallback"/> hears of it.</summary>
    [Exposed] public float bombDurationTime = 0.3f;

    /// <summary>So near it has arrived.</summary>
    [Exposed] public float bombDis = 1.5f;

    /// <summary>Bursts when its time is up.</summary>
    [Exposed] public bool isAutoBomb;

    /// <summary>Vanishes when its time is up.</summary>
    [Exposed] public bool isAutoCloseEff = true;

    /// <summary>Bursts at its target.</summary>
    [Exposed] public bool isNeedTargetBomb = true;

    [Exposed] public bool isOpenSetStartOffset;
    [Exposed] public Vector3 startOffset;

    /// <summary>Flies to a bone of its target.</summary>
    [Exposed] public bool isOpenFindBone;

    [Exposed] public ZhangXinLeiBoneNameType startBoneNameType;
    [Exposed] public ZhangXinLeiBoneNameType targetBoneNameType;
    [Exposed] public string startBoneName = "";
    [Exposed] public string targetBoneName = "";
    [Exposed] public ZhangXinLeiBoneNameType deafultStartBoneNameType = ZhangXinLeiBoneNameType.Hp_ZhangXinLeiEffect;
    [Exposed] public ZhangXinLeiBoneNameType defaultTargetBoneNameType = ZhangXinLeiBoneNameType.Hp_ZhangXinLeiEffect;
    [Exposed] public string defaultStartBoneName = "";
    [Exposed] public string defaultTargetBoneName = "";

    // ---- What whoever plays it says --------------------------------------------------------------------------

    [Exposed, Runtime] public Transform? target;

    /// <summary>Says how high the ground is at x and z, seen from y.</summary>
    [Exposed, Runtime] public Func<float, float, float, float>? getMapHeightFunc;

    [Exposed, Runtime] public Action? overCallback;

    /// <summary>1 bounces, 2 is a volley, 3 is launched and then flies home, 4 is a swarm.</summary>
    [Exposed, Runtime] public int type;

    // ---- How far it is ---------------------------------------------------------------------------------------

    protected double bombTime;
    protected float curBombTime;
    protected bool isBomb;
    protected bool isShowOver;

    /// <summary>It bursts half-way between itself and its target.</summary>
    protected bool isUseHalfBombDis = true;

    /// <summary>It looks whether it has arrived.</summary>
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

    /// <summary>Whoever plays it next has other targets, and others who want to know.</summary>
    [Exposed]
    public virtual void OnSelfDisable() => IResettableEffect.OnDisabled(this);

    [Exposed]
    public virtual void OnSelfDestroy()
    {
    }

    /// <summary>Bursts at a place, once.</summary>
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

    [Exposed] public bool IsWeaponBone(string boneName) => MountPoints.IsWeapons(boneName);

    [Exposed] public string GetDefaultBoneName() => MountPoints.Default;

    protected void BeginShow()
    {
        (isShowOver, curBombTime, bombTime) = (false, 0, Time.GameTime + durationTime);
        if (bombObj) bombObj.SetActive(false);
    }

    /// <summary>Raises <see cref="overCallback"/>, which may play the effect again: the last step of a frame.</summary>
    protected void CountAfterShow()
    {
        curBombTime += Time.DeltaTime;
        if (curBombTime >= bombDurationTime) overCallback?.Invoke();
    }

    protected override void OnAdded()
    {
        if (isOpenFindBone)
        {
            startBoneName = MountPoints.Name(startBoneName, startBoneNameType);
            targetBoneName = MountPoints.Name(targetBoneName, targetBoneNameType);
            defaultStartBoneName = MountPoints.Name(defaultStartBoneName, deafultStartBoneNameType);
            defaultTargetBoneName = MountPoints.Name(defaultTargetBoneName, defaultTargetBoneNameType);
        }

        OnAwake();
    }

    protected override void OnEnable() => OnSelfEnable();

    protected override void OnFrame() => OnSelfUpdate();

    void IResettableEffect.ResetState() => (target, overCallback) = (null, null);

    protected override void OnDisable() => OnSelfDisable();

    protected override void OnDestroy() => OnSelfDestroy();
}
