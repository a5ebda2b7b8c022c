using Engine.Animation;
using KX.Core;

namespace KX.Game;

/// <summary>Plays an entity's movements: it knows which of them its body has, and leaves out the others.</summary>
public class AnimatorView : View
{
    // ---- The values by which controllers choose movements ----------------------------------------------------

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

    // ---- What the entity tells -------------------------------------------------------------------------------

    public bool entityDead { get; set; }

    public bool isJumping { get; set; }

    public bool isSwimming { get; set; }

    public bool isRunning { get; private set; }

    /// <summary>Takes up the animator beside it.</summary>
    public virtual void InitAnimatorView(long entityId)
    {
    }

    // ---- Values, as far as the body has them -----------------------------------------------------------------

    public bool ContainsParameter(int hash) => false;

    public void SetBool(int hash, bool value)
    {
    }

    public void SetFloat(int hash, float value)
    {
    }

    public void SetInt(int hash, int value)
    {
    }

    /// <param name="value">False takes it back.</param>
    public void SetTrigger(int hash, bool value)
    {
    }

    // ---- Going -----------------------------------------------------------------------------------------------

    /// <param name="moveAnimSpeed">1 is the clip's own pace.</param>
    public void StartMove(float moveAnimSpeed)
    {
    }

    public void StopMove()
    {
    }

    public void OnCombatChanged(bool inCombat)
    {
    }

    /// <summary>Chooses anew whether one fights standing or running.</summary>
    public void SetDisengageLayer()
    {
    }

    /// <summary>Changes nothing while the body is frozen.</summary>
    public void ChangeAnimSpeed(float speed)
    {
    }

    // ---- Skills ----------------------------------------------------------------------------------------------

    public void PlayState(string state)
    {
    }

    public void PlaySkillAnim(string skillAnim, float transitionDuration, float speed, bool isTigger)
    {
    }

    public void BreakSkillAnim()
    {
    }

    public void StopSkillAnim()
    {
    }

    public void OnSkillAnimEnd()
    {
    }

    // ---- Hits stop the body for a moment ---------------------------------------------------------------------

    public bool FrameFreeze(float duration) => true;

    public void StartFrameFreeze()
    {
    }

    public void StopFrameFreeze()
    {
    }

    // ---- Layers of flight and riding -------------------------------------------------------------------------

    public float GetFlyLayerWeight() => 0;

    public void SetFlyLayerWeight(float weight)
    {
    }

    public void LerpFlyLayerWeight(float weight)
    {
    }

    public float GetMountLayerWeight() => 0;

    public void SetMountLayerWeight(float weight)
    {
    }

    public void LerpMountLayerWeight(float weight)
    {
    }

    public void ChangeFlyBoost(bool boost, Animator? wingAnim)
    {
    }
}
