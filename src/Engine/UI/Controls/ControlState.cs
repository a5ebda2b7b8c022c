namespace Engine.UI.Controls;

/// <summary>How a control shows what is being done to it.</summary>
[Exposed]
public enum ControlState
{
    Normal = 0,

    /// <summary>The pointer is over it.</summary>
    Hover = 1,
    Pressed = 2,

    /// <summary>The keyboard goes to it, and the player is using the keyboard.</summary>
    Focused = 3,
    Disabled = 4,
}
