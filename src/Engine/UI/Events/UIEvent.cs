namespace Engine.UI.Events;

/// <summary>The data of an interface event.</summary>
[Exposed]
public class UIEvent
{
    /// <summary>Whether a handler has marked the event as handled. The handlers after it still get the event, and can check this.</summary>
    [Exposed] public bool IsUsed { get; private set; }

    [Exposed]
    public void Use() => IsUsed = true;

    internal void Renew() => IsUsed = false;
}

/// <summary>The event of an arrow key: moves the selection to a neighbouring element, or changes the value of a slider.</summary>
[Exposed]
public sealed class MoveEvent(Vector2 direction) : UIEvent
{
    /// <summary>The unit vector to the right, left, top or bottom.</summary>
    [Exposed] public Vector2 Direction { get; } = direction;
}
