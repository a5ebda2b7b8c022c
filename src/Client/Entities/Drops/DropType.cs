namespace KX.Game;

/// <summary>How a dropped item appears in the world.</summary>
[Exposed]
public enum DropType
{
    StayGround = 0,
    Parabola = 1,
    Fall = 2,

    /// <summary>The item plays a spawn animation where it lies.</summary>
    Animation = 3,
}

/// <summary>The phases of a dropped item.</summary>
public enum DropPhase
{
    Init = 0,
    Droping = 1,
    StayGrond = 2,
    Float = 3,
    FollowTarget = 4,
    Acquire = 5,
}
