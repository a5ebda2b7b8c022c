namespace KX.Entites;

/// <summary>A state of an entity: decides which states may follow, and cleans up at its end.</summary>
public class EntityState(MovableEntity owner)
{
    protected MovableEntity owner { get; } = owner;

    /// <summary>Whether the owner may change from this state to the given one.</summary>
    public virtual bool CanEnter(ENTITY_STATE targetState) => true;

    public virtual ENTITY_STATE GetState() => ENTITY_STATE.NONE;

    public virtual void OnEnter()
    {
    }

    public virtual void OnExit()
    {
    }

    /// <summary>Whether the entity moves in this state.</summary>
    public virtual bool Moving() => false;

    /// <summary>Creates a state; null for an unknown value.</summary>
    public static EntityState? createState(ENTITY_STATE state, MovableEntity entity) => state switch
    {
        ENTITY_STATE.INIT => new EntityStateInit(entity),
        ENTITY_STATE.IDLE => new EntityStateIdle(entity),
        ENTITY_STATE.LOCKED => new EntityStateLocked(entity),
        ENTITY_STATE.STICK_MOVE => new EntityStateStickMove(entity),
        ENTITY_STATE.CLICK_MOVE => new EntityStateClickMove(entity),
        ENTITY_STATE.NAVI_MOVE => new EntityStateNaviMove(entity),
        ENTITY_STATE.SKILL => new EntityStateSkill(entity),
        ENTITY_STATE.CHASE => new EntityStateChase(entity),
        ENTITY_STATE.DEAD => new EntityStateDead(entity),
        _ => null,
    };

    protected void StopSkillAnimMove()
    {
        if (owner.SkillAnimMove()) owner.StopSkillAnimMove();
    }
}
