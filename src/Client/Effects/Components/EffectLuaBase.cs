using Framework;

namespace KX.Game;

/// <summary>Notifies scripts when an effect is enabled, updated, disabled and destroyed.</summary>
/// <remarks>When a pooled effect ends, its callbacks are removed, except the one for its destruction.</remarks>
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
        // Without a PoolReturnListener, the effect belongs to a script, which may disable and enable it again.
        if (GetComponentInParent<PoolReturnListener>(includeInactive: true)) IResettableEffect.OnDisabled(this);
    }

    void IResettableEffect.ResetState() => (onEnableCallBack, onDisableCallBack, onUpdateCallBack) = (null, null, null);

    protected override void OnDestroy() => onDestoryCallBack?.Invoke();
}

/// <summary>Marks the position at which an effect hits, for scripts.</summary>
[Exposed]
public class EffectHitDamage : Behaviour
{
    [Exposed] public Vector3 GetPos() => Transform.Position;
}

/// <summary>Stores a flag of an effect that content defines. The client doesn't read it.</summary>
public class ReplaceEffectCtrl : Behaviour
{
    public bool isRealSkill;
}

/// <summary>A marker component for content tools. Has no function in the client.</summary>
public class VertexStreamChildrenRebuilder : Behaviour;
