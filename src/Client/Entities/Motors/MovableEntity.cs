using Engine.Animation;
using KX.Game;
using KX.Utility;
using Scripting;

namespace KX.Entites;

/// <summary>An entity that can move. Its activity is a state machine, which only <see cref="ChangeState"/> changes.</summary>
[Exposed]
public partial class MovableEntity : Entity
{
    public const float DEF_MOVE_SPEED = 2.5f;

    private EntityState? entityState;

    /// <summary>The number of accepted requests for a state. It shows whether a callback has requested another one meanwhile.</summary>
    private int acceptedChanges;

    /// <summary>The component that moves the entity.</summary>
    [Exposed] public MotorView? motorView { get; private set; }

    /// <summary>The last position or destination that the server or scripts have set, with the yaw in degrees.</summary>
    public Vector4 serverPos { get; set; }

    // ---- Creation --------------------------------------------------------------------------------------------

    public override void OnCreateEntity(LuaTable proxy)
    {
        base.OnCreateEntity(proxy);
        motorView = CreateMotorView(positionAgent!.GameObject);
        motorView.entity = this;
        ChangeState(ENTITY_STATE.INIT);
        RefreshTriggerView();
    }

    protected virtual MotorView CreateMotorView(GameObject agent) => agent.GetOrAddComponent<MotorView>();

    protected override void InitPositionAgent()
    {
        base.InitPositionAgent();
        var place = GetField("position", Vector4.Zero);
        if (!GetField("ignoreMapHeight", false)) place.Y = GetPositionHeight(place.X, place.Y, place.Z);
        serverPos = place;
        positionAgent!.SetPositionAndRotation(new Vector3(place.X, place.Y, place.Z), Turn(place.W));
        positionAgent.LocalScale = new Vector3(GetField("modelScale", 1f));
    }

    /// <summary>Updates the entity's id from its Lua table, also in its model and its <see cref="TriggerView"/>.</summary>
    [Exposed]
    public void RefreshTriggerView()
    {
        id = GetField("id", 0L);
        if (!isMainPlayer) GameObject.Name = $"{id}";
        modelView.OrNull()?.SetEntityId(id);
        CreateShaderView();
        positionAgent!.GameObject.GetOrAddComponent<TriggerView>().Initialize(this, -1);
    }

    [Exposed] public override Transform? headNode => skeletonView.OrNull()?.headNode.OrNull() ?? base.headNode;

    protected override void CreateAnimatorView(Animator animator, bool isAvatar)
    {
        if (isAvatar) TakeAnimator<AvatarAnimatorView>(animator).RegisterAnimPosChangeListener(AnimPositionChange);
        else TakeAnimator<MonsterAnimatorView>(animator);
        ResumeAnimation();
    }

    /// <summary>
    /// Plays the animation of flying, falling, swimming or jumping on a new animator: the movement may have begun before there was one.
    /// </summary>
    private protected virtual void ResumeAnimation()
    {
        if (isFly) SetAnimatorBool(AnimatorView.IS_FLY, true);
        if (isFreeFall) SetFreeFall(true);
        if (isSwimming) SetSwimming(true);
        if (IsJumping()) SetJumping(true);
    }

    // ---- State machine ---------------------------------------------------------------------------------------

    /// <summary>
    /// Requests a state. Returns false if the current state doesn't allow the change, or if a callback has requested another state meanwhile. Returns
    /// true even if the scripts don't let a movement interrupt a skill, which then continues.
    /// </summary>
    public virtual bool ChangeState(ENTITY_STATE state)
    {
        if (entityState is not null)
        {
            if (entityState.GetState() == state) return Accept();
            if (!entityState.CanEnter(state)) return false;
        }

        if (EntityState.createState(state, this) is not { } next) return false;
        if (entityState is EntityStateSkill && state is ENTITY_STATE.STICK_MOVE or ENTITY_STATE.CLICK_MOVE or ENTITY_STATE.NAVI_MOVE
            && !CallLua<bool>("checkCanMoveBreakSkill")) return Accept();
        Accept();
        int change = acceptedChanges;
        var last = entityState;
        entityState = next;
        last?.OnExit();
        if (change != acceptedChanges) return false;
        next.OnEnter();
        if (last is null or EntityStateIdle) OnExitIdleState();
        return change == acceptedChanges;
    }

    private bool Accept()
    {
        acceptedChanges++;
        return true;
    }

    [Exposed]
    public void LockMove(bool locked)
    {
        if (locked == MoveLocked()) return;
        if (ChangeState(locked ? ENTITY_STATE.LOCKED : ENTITY_STATE.IDLE) && locked) StopMove();
    }

    public bool MoveLocked() => entityState is EntityStateLocked;

    public bool Chasing() => entityState is EntityStateChase;

    [Exposed] public bool StickMoving() => entityState is EntityStateStickMove;

    public bool NaviMoving() => entityState is EntityStateNaviMove;

    /// <summary>Whether the entity is in a state for following a path: CLICK_MOVE, NAVI_MOVE or CHASE.</summary>
    [Exposed] public bool NaviAgentActive() => entityState is EntityStateOnPath;

    [Exposed] public bool InDeadState() => entityState is EntityStateDead;

    [Exposed] public bool Moving() => entityState?.Moving() ?? false;

    public ENTITY_STATE State => entityState?.GetState() ?? ENTITY_STATE.NONE;

    /// <summary>Called when the entity enters its first state, and when it stops being idle.</summary>
    protected virtual void OnExitIdleState()
    {
    }
}
