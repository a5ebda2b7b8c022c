namespace Engine.Input;

public enum TouchPhase
{
    Began = 0,
    Moved = 1,
    Stationary = 2,
    Ended = 3,

    /// <summary>The system cancelled the touch, for example for a gesture of its own.</summary>
    Cancelled = 4,
}
