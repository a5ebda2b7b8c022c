namespace KX.Game;

/// <summary>How loot comes into the world.</summary>
[Exposed]
public enum DropType
{
    StayGround = 0,
    Parabola = 1,
    Fall = 2,

    /// <summary>It plays a movement of its own where it lies.</summary>
    Animation = 3,
}

/// <summary>What becomes of it.</summary>
public enum DropPhase
{
    Init = 0,
    Droping = 1,
    StayGrond = 2,
    Float = 3,
    FollowTarget = 4,
    Acquire = 5,
}
