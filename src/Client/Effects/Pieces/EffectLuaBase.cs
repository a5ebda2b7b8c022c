using Framework;

namespace KX.Game;

/// <summary>Tells scripts what becomes of an effect.</summary>
[Exposed]
public class EffectLuaBase : Behaviour, IResettableEffect
{
    [Exposed, Runtime] public Action? onEnableCallBack;
    [Exposed, Runtime] public Action? onDisableCallBack;
    [Exposed, Runtime] public Action? onUpdateCallBack;
    [Exposed, Runtime] public Action? onDestoryCallBack;

    protected override void OnEnable() => onEnableCallBack?.Invoke();

    protected override void OnFrame() => onUpdateCallBack?.Invoke();

    protected override void OnDisable()
    {
        onDisableCallBack?.Invoke();
        // Without a guest beside it, it belongs to a script, which may switch it off and on.
        if (GetComponentInParent<PoolReturnListener>(includeInactive: true)) IResettableEffect.OnDisabled(this);
    }

    void IResettableEffect.ResetState() => (onEnableCallBack, onDisableCallBack, onUpdateCallBack) = (null, null, null);

    protected override void OnDestroy() => onDestoryCallBack?.Invoke();
}

/// <summary>Tells scripts where an effect hits.</summary>
[Exposed]
public class EffectHitDamage : Behaviour
{
    [Exposed] public Vector3 GetPos() => Transform.Position;
}

/// <summary>Marks an effect as one of a real skill.</summary>
public class ReplaceEffectCtrl : Behaviour
{
    public bool isRealSkill;
}

/// <summary>A mark for tools.</summary>
public class VertexStreamChildrenRebuilder : Behaviour;
