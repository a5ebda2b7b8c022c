namespace Engine.UI.Events;

/// <summary>Something that happened to the interface, as its elements are told of it.</summary>
[Exposed]
public class UIEvent
{
    /// <summary>Somebody has dealt with it.</summary>
    [Exposed] public bool IsUsed { get; private set; }

    [Exposed]
    public void Use() => IsUsed = true;

    internal void Renew() => IsUsed = false;
}

/// <summary>A step from the selected element to one beside it.</summary>
[Exposed]
public sealed class MoveEvent(Vector2 direction) : UIEvent
{
    /// <summary>One unit to the right, left, up or down.</summary>
    [Exposed] public Vector2 Direction { get; } = direction;
}
