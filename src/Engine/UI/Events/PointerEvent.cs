using Engine.Input;

namespace Engine.UI.Events;

/// <summary>What a mouse button or a finger is doing. One record accompanies it from coming to leaving.</summary>
[Exposed]
public sealed class PointerEvent : UIEvent
{
    /// <summary>The finger's id; -1, -2 and -3 are the left, right and middle mouse buttons.</summary>
    [Exposed] public int PointerId { get; set; } = -1;

    public MouseButton Button { get; set; }

    /// <summary>In pixels from the bottom left of the window.</summary>
    [Exposed] public Vector2 Position { get; set; }

    /// <summary>The way since the last frame.</summary>
    [Exposed] public Vector2 Delta { get; set; }

    [Exposed] public Vector2 PressPosition { get; set; }

    /// <summary>Notches of the wheel.</summary>
    [Exposed] public Vector2 ScrollDelta { get; set; }

    /// <summary>The pointer has moved far enough since it was pressed to pull something along.</summary>
    [Exposed] public bool IsDragging { get; set; }

    /// <summary>Presses on the same element in quick succession.</summary>
    [Exposed] public int ClickCount { get; set; }

    /// <summary>The element under the pointer, and its canvas.</summary>
    [Exposed] public Graphic? Hit { get; internal set; }

    /// <summary>The element that was under the pointer when it was pressed.</summary>
    [Exposed] public Graphic? PressHit { get; internal set; }

    /// <summary>The object that took the press and will hear of its end.</summary>
    [Exposed] public GameObject? Pressed { get; internal set; }

    [Exposed] public GameObject? Dragged { get; internal set; }

    internal bool MayClick { get; set; }

    internal double PressTime { get; set; }

    internal GameObject? LastPressed { get; set; }

    internal GameObject? HitObject => Hit.OrNull()?.GameObject;

    /// <summary>The objects that the pointer is over, innermost first.</summary>
    internal List<GameObject> Entered { get; } = [];
}
