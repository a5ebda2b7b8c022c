namespace KX.Entites;

/// <summary>The states of an entity that can move.</summary>
[Exposed]
public enum ENTITY_STATE
{
    INIT = 0,
    IDLE = 1,

    /// <summary>The entity can't start to walk or to follow a path, but can use skills.</summary>
    LOCKED = 2,

    /// <summary>The entity moves by the stick or keys.</summary>
    STICK_MOVE = 3,

    /// <summary>The entity follows a path to a position that the player has tapped.</summary>
    CLICK_MOVE = 4,

    /// <summary>The entity moves to a position that scripts or the server have set: along a path, or in steps from the server.</summary>
    NAVI_MOVE = 5,
    SKILL = 6,

    /// <summary>The entity follows a path to a position that scripts have set, and may interrupt any skill for that.</summary>
    CHASE = 7,
    DEAD = 8,
    NONE = 999,
}
