/*
 * Defines the concrete states that EntityState.createState builds for a MovableEntity. Each
 * reports its own ENTITY_STATE value and overrides only what differs from the base class, which
 * permits every change, does nothing on entry or exit and counts as not moving. CanEnter only
 * answers whether a change is allowed; OnEnter and OnExit act on the owner.
 */
namespace KX.Entites;

public class EntityStateInit(MovableEntity owner) : EntityState(owner)
{
    public override ENTITY_STATE GetState() => ENTITY_STATE.INIT;
}

public class EntityStateIdle(MovableEntity owner) : EntityState(owner)
{
    public override ENTITY_STATE GetState() => ENTITY_STATE.IDLE;
}

public class EntityStateLocked(MovableEntity owner) : EntityState(owner)
{
    public override ENTITY_STATE GetState() => ENTITY_STATE.LOCKED;

    /// <summary>
    /// Refuses the four movement states; IDLE, SKILL and DEAD, for example, still pass.
    /// </summary>
    public override bool CanEnter(ENTITY_STATE targetState) =>
        targetState is not (ENTITY_STATE.STICK_MOVE or ENTITY_STATE.CLICK_MOVE or ENTITY_STATE.NAVI_MOVE or ENTITY_STATE.CHASE);

    public override void OnEnter() => StopSkillAnimMove();
}

public class EntityStateStickMove(MovableEntity owner) : EntityState(owner)
{
    public override ENTITY_STATE GetState() => ENTITY_STATE.STICK_MOVE;

    /// <summary>
    /// A tap can't take over from the stick, but NAVI_MOVE and CHASE can.
    /// </summary>
    public override bool CanEnter(ENTITY_STATE targetState) => targetState != ENTITY_STATE.CLICK_MOVE;

    public override void OnExit() => owner.StopMoveAnim();

    public override bool Moving() => true;
}

/// <summary>A state for following a path. Its end stops the navigation.</summary>
public abstract class EntityStateOnPath(MovableEntity owner) : EntityState(owner)
{
    /// <summary>
    /// Without a motorView there is no navigation to stop, so the call is skipped.
    /// </summary>
    public override void OnExit() => owner.motorView.OrNull()?.StopNavigation();

    public override bool Moving() => true;
}

public class EntityStateClickMove(MovableEntity owner) : EntityStateOnPath(owner)
{
    public override ENTITY_STATE GetState() => ENTITY_STATE.CLICK_MOVE;
}

public class EntityStateNaviMove(MovableEntity owner) : EntityStateOnPath(owner)
{
    public override ENTITY_STATE GetState() => ENTITY_STATE.NAVI_MOVE;
}

public class EntityStateChase(MovableEntity owner) : EntityStateOnPath(owner)
{
    public override ENTITY_STATE GetState() => ENTITY_STATE.CHASE;
}

public class EntityStateSkill(MovableEntity owner) : EntityState(owner)
{
    public override ENTITY_STATE GetState() => ENTITY_STATE.SKILL;

    /// <summary>
    /// One skill can't directly follow another: a different state has to come between them.
    /// </summary>
    public override bool CanEnter(ENTITY_STATE targetState) => targetState != ENTITY_STATE.SKILL;

    public override void OnEnter() => owner.StopMove();

    public override void OnExit()
    {
        // Read before the movement is stopped, because the answer also decides below whether
        // scripts get doMoveStart.
        bool isCarried = owner.SkillAnimMove();
        if (isCarried) owner.StopSkillAnimMove();
        owner.StopSkillAnim();
        if (isCarried) owner.CallLua("doMoveStart");
        owner.CallLua("onSkillEnd", true);
    }
}

public class EntityStateDead(MovableEntity owner) : EntityState(owner)
{
    public override ENTITY_STATE GetState() => ENTITY_STATE.DEAD;

    /// <summary>
    /// Even a second DEAD is refused; the only way out is IDLE.
    /// </summary>
    public override bool CanEnter(ENTITY_STATE targetState) => targetState == ENTITY_STATE.IDLE;

    public override void OnEnter() => StopSkillAnimMove();
}
