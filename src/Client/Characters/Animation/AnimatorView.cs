using System.Collections;
using Engine.Animation;
using KX.Core;

namespace KX.Game;

/// <summary>Plays the animations of an entity. Parameters that its animator doesn't have are ignored.</summary>
public class AnimatorView : View
{
    // ---- Parameters of the animator controllers --------------------------------------------------------------

    public static readonly int IS_MAIN_PLAYER = Animator.HashOf("isMainPlayer");
    public static readonly int ANIM_MOVE = Animator.HashOf("moving");
    public static readonly int ANIM_IN_COMBAT = Animator.HashOf("inCombat");
    public static readonly int SPE_IDLE = Animator.HashOf("speIdle");
    public static readonly int FREE_FALL = Animator.HashOf("freeFall");
    public static readonly int FREE_FALL_END = Animator.HashOf("freeFallEnd");
    public static readonly int SWIM = Animator.HashOf("swim");
    public static readonly int SWIM_END = Animator.HashOf("swim_end");
    public static readonly int IS_FLY = Animator.HashOf("isFly");
    public static readonly int FLY_MOVE_DIR = Animator.HashOf("flyDir");
    public static readonly int BOOST = Animator.HashOf("boost");
    public static readonly int FLY_MOVING = Animator.HashOf("flyMoving");
    public static readonly int FLY_START = Animator.HashOf("flyStart");
    public static readonly int NO_FLY_START = Animator.HashOf("noFlyStart");
    public static readonly int FLY_START_READY = Animator.HashOf("flyStartReady");
    public static readonly int FLY_UPDOWN_WEIGHT = Animator.HashOf("flyUpDownWeight");
    public static readonly int SKILL_BREAK_TRIGGER = Animator.HashOf("skill_break");
    public static readonly int IS_MOUNT = Animator.HashOf("isMount");
    public static readonly int START_MOUNT = Animator.HashOf("startMount");
    public static readonly int STOP_MOUNT = Animator.HashOf("stopMount");

    private const string SKILL_LAYER = "SkillLayer";
    private const string DISENGAGE_IDLE_LAYER = "DisengageIdleLayer";
    private const string DISENGAGE_RUN_LAYER = "DisengageRunLayer";
    private const string BOOST_FLY_LAYER = "FlyBoostLayer";
    private const string MOUNT_LAYER = "MountLayer";
    private const string RUN_LAYER = "FlyLayer";

    private static readonly int skillSpeedValue = Animator.HashOf(SkillStates.SpeedParameter);

    private int skillLayerAll, disengageIdleLayer, disengageRunLayer;
    private float skillSpeed = 1;

    /// <summary>The name of the trigger that started the last skill; null if the skill was stopped, or played without a trigger.</summary>
    private string? cacheSkillName;

    /// <summary>The controller for which the view was initialized.</summary>
    private AnimatorController? controller;

    protected Animator? anim { get; private set; }

    // ---- State of the entity ---------------------------------------------------------------------------------

    public bool entityDead { get; set; }

    public bool isJumping { get; set; }

    public bool isSwimming { get; set; }

    public bool isRunning { get; private set; }

    /// <summary>Whether the view was initialized for this animator and its current controller.</summary>
    internal bool IsUpToDate(Animator animator) => anim == animator && animator.Controller == controller;

    /// <summary>Initializes the view for the animator on the same object, and disables root motion.</summary>
    /// <param name="entityId">Without effect.</param>
    public virtual void InitAnimatorView(long entityId)
    {
        anim = GetComponent<Animator>();
        if (!anim) return;
        controller = anim.Controller;
        anim.TellsTravel = false;
        skillLayerAll = Math.Max(anim.GetLayerIndex(SKILL_LAYER), 0);
        disengageIdleLayer = anim.GetLayerIndex(DISENGAGE_IDLE_LAYER);
        disengageRunLayer = anim.GetLayerIndex(DISENGAGE_RUN_LAYER);
        flyLayer = new LayerWeightFade(this, anim, RUN_LAYER);
        mountLayer = new LayerWeightFade(this, anim, MOUNT_LAYER);
        flyBoostLayer = new LayerWeightFade(this, anim, BOOST_FLY_LAYER);
    }

    // ---- Parameters, as far as the animator has them ---------------------------------------------------------

    public bool ContainsParameter(int hash) => anim.OrNull()?.HasParameter(hash) ?? false;

    public void SetBool(int hash, bool value)
    {
        if (ContainsParameter(hash)) anim!.SetBool(hash, value);
    }

    public void SetFloat(int hash, float value)
    {
        if (ContainsParameter(hash)) anim!.SetFloat(hash, value);
    }

    public void SetInt(int hash, int value)
    {
        if (ContainsParameter(hash)) anim!.SetInt(hash, value);
    }

    /// <summary>Sets a trigger of the animator, or resets it when the value is false.</summary>
    public void SetTrigger(int hash, bool value) => SetBool(hash, value);

    // ---- Walking and running ---------------------------------------------------------------------------------

    /// <summary>Starts the animation for moving.</summary>
    /// <param name="moveAnimSpeed">The playback speed; 1 is that of the clip.</param>
    public void StartMove(float moveAnimSpeed) => SetMoving(true, moveAnimSpeed);

    public void StopMove() => SetMoving(false, 1);

    private void SetMoving(bool moving, float speed)
    {
        if (anim.OrNull()?.IsInitialized != true) return;
        ChangeAnimSpeed(speed);
        SetBool(ANIM_MOVE, moving);
        isRunning = moving;
        SetDisengageLayer();
    }

    public void OnCombatChanged(bool inCombat) => SetBool(ANIM_IN_COMBAT, inCombat);

    /// <summary>
    /// Enables the layer "DisengageIdleLayer" for standing, or "DisengageRunLayer" for running and jumping. Both are off for a dead or swimming
    /// entity.
    /// </summary>
    public void SetDisengageLayer()
    {
        bool shows = !entityDead && !isSwimming;
        bool runs = isRunning || isJumping;
        SetDisengageWeights(idle: shows && !runs ? 1 : 0, run: shows && runs ? 1 : 0);
    }

    private void SetDisengageWeights(float idle, float run)
    {
        if (!anim || disengageIdleLayer < 0 || disengageRunLayer < 0) return;
        anim.SetLayerWeight(disengageIdleLayer, idle);
        anim.SetLayerWeight(disengageRunLayer, run);
    }

    /// <summary>Sets the playback speed; 0 stands for 1. Without effect during a hit stop.</summary>
    public void ChangeAnimSpeed(float speed)
    {
        if (anim && !freeze) anim.Speed = speed == 0 ? 1 : speed;
    }

    // ---- Skills ----------------------------------------------------------------------------------------------

    public void PlayState(string state) => anim.OrNull()?.Play(state);

    /// <summary>Plays a skill animation at the given speed, and switches off the layers for standing and running.</summary>
    /// <param name="transitionDuration">Without effect: a state starts at once, and after a trigger the controller defines the transition.</param>
    /// <param name="isTigger">Whether the name is that of a trigger, not of a state.</param>
    public void PlaySkillAnim(string skillAnim, float transitionDuration, float speed, bool isTigger)
    {
        SetTrigger(SKILL_BREAK_TRIGGER, false);
        SetDisengageWeights(idle: 0, run: 0);
        PlayAnimation(skillAnim, skillLayerAll, transitionDuration, speed, isTigger);
    }

    public void BreakSkillAnim() => PlayAnimation("empty", skillLayerAll, 0, 1, isTigger: false);

    public void PlayAnimation(string animName, int layer, float transitionDuration, float speed, bool isTigger)
    {
        if (!anim) return;
        skillSpeed = speed;
        SetFloat(skillSpeedValue, speed);
        cacheSkillName = isTigger ? animName : null;
        if (isTigger) anim.SetTrigger(animName);
        else anim.Play(animName, layer, SkillStates.Start);
    }

    public void StopSkillAnim()
    {
        if (cacheSkillName is not null) anim.OrNull()?.ResetTrigger(cacheSkillName);
        cacheSkillName = null;
        SetTrigger(SKILL_BREAK_TRIGGER, true);
    }

    public void OnSkillAnimEnd()
    {
        if (skillSpeed != 1) ChangeAnimSpeed(1);
        skillSpeed = 1;
        SetDisengageLayer();
    }

    // ---- Hit stop --------------------------------------------------------------------------------------------

    private bool freeze;
    private double freezeEndTime;
    private Routine? frameFreezeRoutine;

    /// <summary>
    /// Pauses the animation for a number of seconds, unless it is already paused for longer. Afterwards, it plays at speed 1. Always returns true.
    /// </summary>
    public bool FrameFreeze(float duration)
    {
        if (!IsActiveAndEnabled || (frameFreezeRoutine is not null && Time.RealTime + duration < freezeEndTime)) return true;
        frameFreezeRoutine?.Stop();
        frameFreezeRoutine = StartRoutine(Freeze(duration));
        return true;
    }

    /// <summary>Pauses the animation until <see cref="StopFrameFreeze"/>, or until a pause by <see cref="FrameFreeze"/> ends.</summary>
    public void StartFrameFreeze()
    {
        if (IsActiveAndEnabled) Freeze(true, 3);
    }

    public void StopFrameFreeze()
    {
        frameFreezeRoutine?.Stop();
        Freeze(false, 0);
    }

    protected override void OnDisable()
    {
        if (freeze) StopFrameFreeze();
        foreach (var layer in (ReadOnlySpan<LayerWeightFade?>)[flyLayer, mountLayer, flyBoostLayer]) layer?.Complete();
    }

    private IEnumerator Freeze(float duration)
    {
        Freeze(true, duration);
        yield return new WaitSeconds(duration);
        Freeze(false, 0);
    }

    private void Freeze(bool frozen, float duration)
    {
        freeze = frozen;
        freezeEndTime = frozen ? Time.RealTime + duration : 0;
        if (anim) anim.Speed = frozen ? 0 : 1;
    }

    // ---- Layers for flying and riding ------------------------------------------------------------------------

    /// <summary>The index of the layer for boosted flight in the animator of the wings.</summary>
    private const int wingBoostLayer = 1;

    private const float boostLayerTransTime = 0.3f;

    private LayerWeightFade? flyLayer, mountLayer, flyBoostLayer;

    internal float GetFlyLayerWeight() => flyLayer?.Weight ?? 0;

    public void SetFlyLayerWeight(float weight) => flyLayer?.Set(weight);

    public void LerpFlyLayerWeight(float weight) => flyLayer?.FadeExponentially(weight);

    internal float GetMountLayerWeight() => mountLayer?.Weight ?? 0;

    public void SetMountLayerWeight(float weight) => mountLayer?.Set(weight);

    public void LerpMountLayerWeight(float weight) => mountLayer?.FadeExponentially(weight);

    public void ChangeFlyBoost(bool boost, Animator? wingAnim) =>
        flyBoostLayer?.FadeLinearly(boost ? 1 : 0, boostLayerTransTime, weight => wingAnim.OrNull()?.SetLayerWeight(wingBoostLayer, weight));
}
