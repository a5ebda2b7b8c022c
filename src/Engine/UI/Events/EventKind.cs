namespace Engine.UI.Events;

/// <summary>The type of an interface event.</summary>
[Exposed]
public enum EventKind
{
    PointerEnter,
    PointerExit,
    PointerDown,
    PointerUp,
    PointerClick,
    BeginDrag,
    Drag,
    EndDrag,
    Drop,
    Scroll,
    Select,
    Deselect,
    Move,
    Submit,
    Cancel,
}
