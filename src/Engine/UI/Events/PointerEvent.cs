using Engine.Input;

namespace Engine.UI.Events;

/// <summary>The state of a mouse button or a finger. The same instance is used for all events of a pointer.</summary>
[Exposed]
public sealed class PointerEvent : UIEvent
{
    /// <summary>The finger's id; -1, -2 and -3 are the left, right and middle mouse buttons.</summary>
    [Exposed] public int PointerId { get; set; } = -1;

    public MouseButton Button { get; set; }

    /// <summary>In pixels from the bottom left of the window.</summary>
    [Exposed] public Vector2 Position { get; set; }

    /// <summary>The movement since the last frame, in pixels.</summary>
    [Exposed] public Vector2 Delta { get; set; }

    [Exposed] public Vector2 PressPosition { get; set; }

    /// <summary>In notches of the mouse wheel; positive is up or right.</summary>
    [Exposed] public Vector2 ScrollDelta { get; set; }

    /// <summary>Whether a drag has begun: the pointer was pressed on an object that can be dragged, and has moved far enough.</summary>
    [Exposed] public bool IsDragging { get; set; }

    /// <summary>The number of presses on the same object in quick succession, including the last one.</summary>
    [Exposed] public int ClickCount { get; set; }

    /// <summary>The element under the pointer; null for none.</summary>
    [Exposed] public Graphic? Hit { get; internal set; }

    /// <summary>The element that was under the pointer when it was pressed; null after the release.</summary>
    [Exposed] public Graphic? PressHit { get; internal set; }

    /// <summary>The pressed object; null once its up event is sent: on release, or when the pointer begins to drag another object.</summary>
    [Exposed] public GameObject? Pressed { get; internal set; }

    [Exposed] public GameObject? Dragged { get; internal set; }

    internal bool MayClick { get; set; }

    internal double PressTime { get; set; }

    internal GameObject? LastPressed { get; set; }

    internal GameObject? HitObject => Hit.OrNull()?.GameObject;

    /// <summary>The object of the element under the pointer and all its parents, innermost first.</summary>
    internal List<GameObject> Entered { get; } = [];
}
