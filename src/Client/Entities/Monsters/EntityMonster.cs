using System.Collections;
using Framework;
using KX.Game;
using Scripting;

namespace KX.Entites;

/// <summary>A creature. When it is defeated, its model dissolves.</summary>
[Exposed]
public class EntityMonster : CombatEntity
{
    /// <summary>The routine that waits for the dissolve effect. It ends when the creature is deactivated; activation starts a new one.</summary>
    private Routine? dissolve;

    /// <summary>The game time at which the dissolve effect starts; null while none is due.</summary>
    private double? dissolveTime;

    private bool isBeingDestroyed;

    public RagdollView? ragdollView { get; private set; }

    public override void OnCreateEntity(LuaTable proxy)
    {
        base.OnCreateEntity(proxy);
        CreateModelView();
        ChangeModel(proxy);
        CreateEffectView();
        CreateAudioView();
    }

    protected override void OnSkeletonLoaded()
    {
        // Scripts may start the ragdoll as soon as they are notified of the model.
        if (skeletonView.OrNull()?.skeletonRoot.OrNull() is { } skeleton)
        {
            ragdollView = skeleton.GameObject.GetOrAddComponent<RagdollView>();
            ragdollView.InitRagdollView();
        }

        base.OnSkeletonLoaded();
    }

    /// <summary>Hides the creature. Destroys it when the delay in its Lua table is over and its effects, except looping ones, have ended.</summary>
    [Exposed]
    public override void OnDestroyEntity()
    {
        if (isBeingDestroyed) return;
        isBeingDestroyed = true;
        float delay = effectView ? MathF.Max(GetField("delayDestruction", 0f) / 1000, effectView.GetShowEffectMaxDurationTime()) : 0;
        if (delay <= 0)
        {
            DestroyEntity();
            return;
        }

        effectView!.SetShowEffectParentToPositionRoot();
        PoolReturnListener.RaiseReleased(positionAgent!.GameObject);
        positionAgent!.LocalScale = default;
        // The scripts have removed the creature. They are not called any more, as with every other entity.
        if (motorView) motorView.Enabled = false;
        ReleaseProxy();
        After(delay, DestroyEntity);
    }

    private void DestroyEntity()
    {
        dissolve?.Stop();
        shaderView.OrNull()?.ClearShaderView();
        base.OnDestroyEntity();
    }

    [Exposed]
    public override void OnEnterCombat()
    {
        base.OnEnterCombat();
        if (motorView) motorView.speed = GetField("moveSpeedB", motorView.speed);
    }

    [Exposed]
    public override void PlayRagdollDead(float[] force, string[] bones) =>
        ragdollView.OrNull()?.PlayRagdollDead(new Vector3(force[0], force[1], force[2]), bones);

    // ---- Dissolve effect -------------------------------------------------------------------------------------

    [Exposed]
    public override void UpdateEntityDeadState(bool dead)
    {
        base.UpdateEntityDeadState(dead);
        if (!dead) ragdollView.OrNull()?.ResetRagdoll();
        dissolveTime = dead ? Time.GameTime + (GetField("delayDie", 1f) / 1000) - GetField("dissolveDuration", 1f) : null;
        ScheduleDissolve();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        ScheduleDissolve();
    }

    private void ScheduleDissolve()
    {
        dissolve?.Stop();
        if (dissolveTime is { } time && GameObject.ActiveInHierarchy) dissolve = StartRoutine(DissolveAfter((float)(time - Time.GameTime)));
    }

    private IEnumerator DissolveAfter(float after)
    {
        yield return new WaitSeconds(after);
        dissolveTime = null;
        PlayDissolveInvisible();
    }

    [Exposed] public void PlayStone(int duration, bool revertPlay) => shaderView.OrNull()?.PlayDissolve(duration, revertPlay);

    [Exposed] public void PlayDissolveInvisible() => shaderView.OrNull()?.PlayDissolve(GetField("dissolveDuration", 1f), revert: false);

    [Exposed] public void RevertDissolveInvisible() => shaderView.OrNull()?.PlayDissolve(GetField("dissolveDuration", 1f), revert: true);

    // ---- Called by states of its animator --------------------------------------------------------------------

    [Exposed] public void EnterState(string stateName, float pro, float animLength) => CallLua("enterState", stateName, pro, animLength);

    [Exposed] public void ExitState(string stateName) => CallLua("exitState", stateName);
}
