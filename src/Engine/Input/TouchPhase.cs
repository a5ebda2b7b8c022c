namespace Engine.Input;

public enum TouchPhase
{
    Began = 0,
    Moved = 1,
    Stationary = 2,
    Ended = 3,

    /// <summary>The system took the finger away, for a gesture of its own for example.</summary>
    Cancelled = 4,
}
