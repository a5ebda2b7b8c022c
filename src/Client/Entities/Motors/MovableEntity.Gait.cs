using Engine.Navigation;
using KX.Core;
using KX.Game;

namespace KX.Entites;

// Speed, walking and flying animations, and mounts.
public partial class MovableEntity
{
    // ---- Speed -----------------------------------------------------------------------------------------------

    /// <summary>The normal speed in metres per second, which <see cref="SetSpeed"/> doesn't change.</summary>
    public float moveSpeed { get; private set; }

    /// <summary>The movement speed at which the running animation plays at its normal rate, in m/s, for a model of scale 1.</summary>
    public float normalRunAnimSpeed { get; private set; } = DEF_MOVE_SPEED;

    public float walkAnimSpeed { get; private set; } = DEF_MOVE_SPEED;

    public float modelScale { get; private set; } = 1;

    /// <summary>
    /// Whether the rate of the movement animation is based on <see cref="walkAnimSpeed"/> instead of <see cref="normalRunAnimSpeed"/>.
    /// </summary>
    [Exposed] public bool PlayerWalk { get; set; }

    /// <summary>
    /// Whether <see cref="ServerMoveTo"/> moves the entity without a walking animation. The hero's motor sets it for each movement by the stick.
    /// </summary>
    [Exposed] public bool isSliding { get; set; }

    /// <summary>Sets a temporary speed, until <see cref="ResetSpeed"/>.</summary>
    [Exposed]
    public void SetSpeed(float speed)
    {
        if (motorView) motorView.speed = speed;
    }

    [Exposed]
    public void SetMoveSpeed(float speed)
    {
        moveSpeed = speed;
        SetSpeed(speed);
    }

    [Exposed] public override void ResetSpeed() => SetSpeed(moveSpeed);

    [Exposed]
    public void SetRunAnimSpeed(float normalSpeed, float combatSpeed, float scale) =>
        (normalRunAnimSpeed, walkAnimSpeed, modelScale) = (normalSpeed, combatSpeed, scale);

    // ---- Walking ---------------------------------------------------------------------------------------------

    [Exposed]
    public virtual void StartMoveAnim()
    {
        if (animatorView && JudgeHaveWeaponAnimator()) CallLua("startWeaponAnimMove");
    }

    [Exposed]
    public virtual void StopMoveAnim()
    {
        animatorView.OrNull()?.StopMove();
        StopFlyMove();
        if (!animatorView) return;
        if (wingAnim) CallLua("stopWingAnimMove");
        if (JudgeHaveWeaponAnimator()) CallLua("stopWeaponAnimMove");
        CallLua("MonsterMovingEff");
    }

    [Exposed] public bool getIsRunning() => animatorView.OrNull()?.isRunning ?? false;

    /// <summary>Whether the player holds the joystick or a movement key. Always false for entities other than the hero.</summary>
    [Exposed] public virtual bool StickInputing() => false;

    // ---- Flying ----------------------------------------------------------------------------------------------

    private float wingBoneDelta;

    [Exposed] public bool isFly { get; set; }

    /// <summary>Whether the entity flies fast, as in a dive. The end of the flight ends it.</summary>
    [Exposed] public bool isFlyBoost { get; private set; }

    /// <summary>
    /// Whether the hero can't move in flight when the camera steers (<see cref="FlyMode.Gyro"/> and <see cref="FlyMode.Forward"/>). Has no effect on
    /// other entities.
    /// </summary>
    public bool flyForbidMove { get; set; }

    public Vector3 forwardFlySpeed { get; set; }

    public float verticalFlySpeed { get; set; }

    [Exposed]
    public virtual void ChangeFlyState(bool fly)
    {
        if (isFly == fly) return;
        // Landing ends the boost.
        if (isFlyBoost && !fly) ChangeBoostState(false);
        isFly = fly;
        if (fly)
        {
            animatorView.OrNull()?.StopMove();
            if (isFreeFall) SetFreeFall(false);
        }
        else
        {
            StopFlySound();
        }

        SetAnimatorBool(AnimatorView.IS_FLY, fly);
        wingAnim.OrNull()?.SetBool(AnimatorView.IS_FLY, fly);
    }

    [Exposed]
    public virtual void ChangeBoostState(bool boost)
    {
        isFlyBoost = boost;
        ChangeBoostAnim(boost);
    }

    /// <summary>Stores the height of the wings above the entity's position. Nothing reads it.</summary>
    public override void InitWingBone(Transform wingBone)
    {
        if (wingBoneDelta == 0) wingBoneDelta = wingBone.Position.Y - GetClientPos().Y;
    }

    /// <summary>Starts the animation of moving in flight, in subclasses that have one.</summary>
    /// <param name="delta">The movement, which selects the animation for flying up or down; zero if unknown.</param>
    [Exposed]
    public virtual void StartFlyMove(Vector3 delta)
    {
    }

    public virtual void StopFlyMove()
    {
    }

    public virtual void ChangeBoostAnim(bool boost)
    {
    }

    /// <summary>Sets the blend between the animations for flying up and down, in subclasses that have them.</summary>
    /// <param name="wingDir">Whether to set it for the wings.</param>
    /// <param name="entityDir">Whether to set it for the entity itself.</param>
    /// <param name="weight">From -1 for straight down to 1 for straight up.</param>
    public virtual void ChangeFlyAnimDir(bool wingDir, bool entityDir, float weight)
    {
    }

    public virtual void StopFlySound()
    {
    }

    // ---- Mounts ----------------------------------------------------------------------------------------------

    [Exposed] public void StartMount() => SetAnimatorBool(AnimatorView.IS_MOUNT, true);

    [Exposed] public void StopMount() => SetAnimatorBool(AnimatorView.IS_MOUNT, false);

    [Exposed] public void PlayStartMountAnim() => SetAnimatorTrigger(AnimatorView.START_MOUNT, true);

    [Exposed] public void PlayStopMountAnim() => SetAnimatorTrigger(AnimatorView.STOP_MOUNT, true);

    [Exposed] public void OnStartMountAnimEnd() => CallLua("OnStartMountAnimEnd");

    [Exposed] public void OnStopMountAnimEnd() => CallLua("OnStopMountAnimEnd");

    // ---- Colliders and rotation, which belong to the motor ---------------------------------------------------

    [Exposed] public void FaceToTarget(float[] pos) => motorView.OrNull()?.FaceToTarget(pos);

    [Exposed] public virtual bool IsFaceTo(float[] pos) => motorView.OrNull()?.IsFaceTo(pos) ?? false;

    [Exposed] public void SetAngularSpeed(float speed) => motorView.OrNull()?.SetAngularSpeed(speed);

    [Exposed] public virtual void SetLayer(int layer) => motorView.OrNull()?.SetLayer(layer);

    [Exposed] public void SetCapsuleRadius(float radius) => motorView.OrNull()?.SetCapsuleRadius(radius);

    [Exposed] public void SetCapsuleHeight(float height) => motorView.OrNull()?.SetCapsuleHeight(height);

    [Exposed] public void SetBoxSize(float x, float y, float z) => motorView.OrNull()?.SetBoxSize(new Vector3(x, y, z));

    /// <summary>
    /// Enables or disables a collider. Disabling it also disables the entity's navigation obstacle, until <see cref="SetNavMeshObstacleEnable"/>
    /// enables it.
    /// </summary>
    /// <param name="colliderType">1 the capsule, 2 the box.</param>
    [Exposed]
    public void EnableCollider(bool enable, int colliderType)
    {
        if (!motorView) return;
        if (!enable) SetNavMeshObstacleEnable(false);
        if (colliderType == 1) motorView.EnableCapsule(enable);
        else if (colliderType == 2) motorView.EnableBox(enable);
    }

    [Exposed] public NavigationObstacle? GetNavMeshObstacle() => motorView.OrNull()?.GetNavMeshObstacle();

    [Exposed] public void SetNavMeshObstacleSize(float x, float y, float z) => motorView.OrNull()?.SetNavMeshObstacleSize(new Vector3(x, y, z));

    [Exposed] public void SetNavMeshObstacleCenter(float x, float y, float z) => motorView.OrNull()?.SetNavMeshObstacleCenter(new Vector3(x, y, z));

    [Exposed] public void SetNavMeshObstacleEnable(bool enable) => motorView.OrNull()?.SetNavMeshObstacleEnable(enable);

    [Exposed] public void OpenNavMeshObstacleCarve() => motorView.OrNull()?.OpenNavMeshObstacleCarve();

    [Exposed] public void CloseNavMeshObstacleCarve() => motorView.OrNull()?.CloseNavMeshObstacleCarve();

    /// <summary>Plays the dissolve effect of a defeated monster.</summary>
    [Exposed] public void ShowMonsterDeadEffect() => modelView.OrNull()?.ShowMonsterDeadEffect();
}
