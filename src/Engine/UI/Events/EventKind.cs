namespace Engine.UI.Events;

/// <summary>What can happen to an element.</summary>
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
