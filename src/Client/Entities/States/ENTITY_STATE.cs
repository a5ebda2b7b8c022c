namespace KX.Entites;

/// <summary>What an entity that can move is busy with.</summary>
[Exposed]
public enum ENTITY_STATE
{
    INIT = 0,
    IDLE = 1,

    /// <summary>It may not go.</summary>
    LOCKED = 2,

    /// <summary>It goes where the stick says.</summary>
    STICK_MOVE = 3,

    /// <summary>It goes where the player has tapped.</summary>
    CLICK_MOVE = 4,

    /// <summary>It finds its way.</summary>
    NAVI_MOVE = 5,
    SKILL = 6,

    /// <summary>It follows somebody.</summary>
    CHASE = 7,
    DEAD = 8,
    NONE = 999,
}
