using Engine.Animation;
using KX.Game;

namespace KX.Entites;

/// <summary>An entity that can fight or be hit: a player, a creature, or an object that a skill has created.</summary>
[Exposed]
public class CombatEntity : MovableEntity
{
    private IdleVariation? idleVariation;
    private FlySound? flySounds;
    private bool looksInCombat;

    private IdleVariation IdleVariation => idleVariation ??= new IdleVariation(this);

    private FlySound FlySounds => flySounds ??= new FlySound(this);

    /// <summary>Whether the entity is in combat, according to the server.</summary>
    [Exposed] public bool InCombat { get; set; }

    // ---- Defeat ----------------------------------------------------------------------------------------------

    [Exposed]
    public virtual void UpdateEntityDeadState(bool dead)
    {
        if (animatorView)
        {
            animatorView.entityDead = dead;
            animatorView.SetDisengageLayer();
        }

        if (dead)
        {
            ResetMotionTriggers();
            ChangeState(ENTITY_STATE.DEAD);
        }
        else if (InDeadState())
        {
            ChangeState(ENTITY_STATE.IDLE);
        }
    }

    [Exposed]
    public virtual void UpdateEntitySwimState(bool swim)
    {
        if (!animatorView) return;
        animatorView.isSwimming = swim;
        animatorView.SetDisengageLayer();
    }

    /// <summary>Plays a defeat as a ragdoll, in subclasses that support it.</summary>
    /// <param name="force">The velocity of the push in m/s, as x, y and z.</param>
    /// <param name="bones">The names of the bones that were hit.</param>
    [Exposed]
    public virtual void PlayRagdollDead(float[] force, string[] bones)
    {
    }

    // ---- Combat ----------------------------------------------------------------------------------------------

    [Exposed] public virtual void OnEnterCombat() => SetCombat(true);

    [Exposed] public virtual void OnLeaveCombat() => SetCombat(false);

    /// <summary>Shows the entity as in combat on this client, without a change of <see cref="InCombat"/>.</summary>
    [Exposed] public void OnEnterClientCombat() => ShowCombat(true);

    [Exposed] public void OnLeaveClientCombat() => ShowCombat(InCombat);

    [Exposed] public void PlayState(string state) => animatorView.OrNull()?.PlayState(state);

    [Exposed]
    public void StopFrameFreeze()
    {
        animatorView.OrNull()?.StopFrameFreeze();
        effectView.OrNull()?.StopFrameFreeze();
    }

    private void SetCombat(bool inCombat)
    {
        InCombat = inCombat;
        ShowCombat(inCombat);
    }

    private void ShowCombat(bool inCombat)
    {
        looksInCombat = inCombat;
        animatorView.OrNull()?.OnCombatChanged(inCombat);
    }

    // ---- Skills ----------------------------------------------------------------------------------------------

    [Exposed] public override void EnterSkillState() => ChangeState(ENTITY_STATE.SKILL);

    public bool IsSkillState() => State == ENTITY_STATE.SKILL;

    [Exposed]
    public override void OnSkillEnd()
    {
        StopSkillAnimMove();
        animatorView.OrNull()?.OnSkillAnimEnd();
        if (IsSkillState()) ChangeState(ENTITY_STATE.IDLE);
    }

    public void OnSkillHit(string extra) => CallLua("onSkillHit", extra);

    /// <summary>
    /// Returns the end position of a skill that moves its user along the ground: the target, or a point in front of an obstacle. Positions are x, y,
    /// z and the yaw.
    /// </summary>
    [Exposed] public virtual float[] GetMoveSkillPos(float[] startPos, float[] tgtPos) => SkillMovement.FindWalkEnd(this, startPos, tgtPos, 0.1f, stopBefore: null);

    /// <summary>Returns the end position of a skill that moves its user along the ground, but not closer to a wall than a given distance.</summary>
    /// <param name="stopMoveDis">The distance to keep from a wall, in metres.</param>
    [Exposed]
    public float[] GetMoveSkillPosMinStopMoveDis(float[] startPos, float[] tgtPos, float stopMoveDis) =>
        SkillMovement.FindWalkEnd(this, startPos, tgtPos, stopMoveDis, stopBefore: stopMoveDis);

    /// <summary>Returns the end position of a teleport skill: the target, or a point in front of a wall that blocks the way.</summary>
    /// <param name="rayCastHeight">The height above the ground at which obstacles are searched.</param>
    [Exposed]
    public virtual float[] GetInstantMoveSkillPos(float[] startPos, float[] tgtPos, float rayCastHeight) =>
        SkillMovement.FindTeleportEnd(this, startPos, tgtPos, rayCastHeight, wallsCount: true);

    /// <summary>
    /// Returns the end position of a teleport to a dropped item. Unlike a teleport skill, it passes every wall that a path leads around.
    /// </summary>
    [Exposed]
    public float[] GetInstantMovePosForDropItem(float[] startPos, float[] tgtPos, float rayCastHeight) =>
        SkillMovement.FindTeleportEnd(this, startPos, tgtPos, rayCastHeight, wallsCount: false);

    // ---- Idle animations -------------------------------------------------------------------------------------

    /// <summary>Sets the interval in seconds and the probability of special idle animations, for all entities.</summary>
    [Exposed] public void SetSpecialIdle(float interval, float pro) => (IdleVariation.specialIdleTime, IdleVariation.specialIdlePro) = (interval, pro);

    [Exposed] public virtual void OnEnterIdleAnim() => IdleVariation.Start();

    public void OnExitIdleAnim() => IdleVariation.Stop();

    /// <summary>Creates the <see cref="AnimatorView"/>, and starts the special idle animations.</summary>
    /// <param name="isAvatar">Whether the model is a modular character.</param>
    protected override void CreateAnimatorView(Animator animator, bool isAvatar)
    {
        base.CreateAnimatorView(animator, isAvatar);
        // The new animator entered its idle state before its events were handled.
        OnEnterIdleAnim();
    }

    private protected override void ResumeAnimation()
    {
        base.ResumeAnimation();
        if (!animatorView) return;
        animatorView.entityDead = InDeadState();
        ShowCombat(InCombat || looksInCombat);
        animatorView.SetDisengageLayer();
        if (isFlyBoost) ChangeBoostAnim(true);
    }

    // ---- Walking and flying animations -----------------------------------------------------------------------

    [Exposed]
    public override void StartMoveAnim()
    {
        base.StartMoveAnim();
        if (!animatorView) return;
        float rate = moveSpeed / ((PlayerWalk ? walkAnimSpeed : normalRunAnimSpeed) * modelScale);
        animatorView.StartMove(rate);
        if (wingAnim) CallLua("setWingAnimSpeed", rate, InCombat);
        CallLua("MonsterMovingEff");
    }

    [Exposed]
    public override void StartFlyMove(Vector3 delta)
    {
        // The direction of a tiny movement is only rounding errors.
        if (delta.LengthSquared() < 1e-6f) SetFlyMoving(true);
        else ChangeFlyAnimDir(wingDir: true, entityDir: true, Vector3.Normalize(delta).Y);
    }

    public override void StopFlyMove()
    {
        if (isFly) SetFlyMoving(false);
    }

    public override void ChangeBoostAnim(bool boost)
    {
        wingAnim.OrNull()?.SetBool(AnimatorView.BOOST, boost);
        SetAnimatorBool(AnimatorView.BOOST, boost);
        animatorView.OrNull()?.ChangeFlyBoost(boost, wingAnim);
    }

    public override void ChangeFlyAnimDir(bool wingDir, bool entityDir, float weight)
    {
        SetFlyMoving(true);
        if (wingDir) wingAnim.OrNull()?.SetFloat(AnimatorView.FLY_UPDOWN_WEIGHT, weight);
        if (entityDir) SetAnimatorFloat(AnimatorView.FLY_UPDOWN_WEIGHT, weight);
    }

    /// <summary>Plays the sound of the entity's wings until the end of the flight.</summary>
    [Exposed]
    public void PlayFlySound() => FlySounds.Play();

    public override void StopFlySound() => FlySounds.Stop();

    /// <summary>Sets the sounds of the entity's wings, for normal and for boosted flight: paths of sound events, empty for none.</summary>
    [Exposed]
    public void SetFlySound(string flySound, string boostFlySound) => (FlySounds.flySound, FlySounds.boostFlySound) = (flySound, boostFlySound);

    private void SetFlyMoving(bool moving)
    {
        wingAnim.OrNull()?.SetBool(AnimatorView.FLY_MOVING, moving);
        SetAnimatorBool(AnimatorView.FLY_MOVING, moving);
    }

    // ---- Darkening of the world ------------------------------------------------------------------------------

    [Exposed] public void EnableGlobalDarkWorld(bool active) => ShaderView.EnableGlobalDarkWorld(active);

    [Exposed] public void ChangeGlobalDardWorldValue(float value) => ShaderView.ChangeGlobalDardWorldValue(value);
}
