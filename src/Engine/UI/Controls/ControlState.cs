namespace Engine.UI.Controls;

/// <summary>The visual state of a control.</summary>
[Exposed]
public enum ControlState
{
    Normal = 0,

    /// <summary>The pointer is over the control.</summary>
    Hover = 1,
    Pressed = 2,

    /// <summary>The control has the keyboard focus, and the player is using the keyboard.</summary>
    Focused = 3,
    Disabled = 4,
}
