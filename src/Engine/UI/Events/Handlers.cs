namespace Engine.UI.Events;

// The events that a component can handle. All handlers on an object are called in the order in which they were added. If there is
// none, most events are passed on to the parent.

/// <summary>Receives an event when the pointer enters the object or a child.</summary>
public interface IPointerEnterHandler { void OnPointerEnter(PointerEvent pointer); }

public interface IPointerExitHandler { void OnPointerExit(PointerEvent pointer); }

public interface IPointerDownHandler { void OnPointerDown(PointerEvent pointer); }

/// <summary>Sent to the pressed object when the pointer is released anywhere, or begins to drag another object.</summary>
public interface IPointerUpHandler { void OnPointerUp(PointerEvent pointer); }

/// <summary>The pointer is pressed and released on the same object, without dragging another one. Sent after the up event.</summary>
public interface IPointerClickHandler { void OnPointerClick(PointerEvent pointer); }

public interface IBeginDragHandler { void OnBeginDrag(PointerEvent pointer); }

/// <summary>The pointer drags the object. Only objects with this handler can be dragged.</summary>
public interface IDragHandler { void OnDrag(PointerEvent pointer); }

public interface IEndDragHandler { void OnEndDrag(PointerEvent pointer); }

/// <summary>Receives an event when a dragged object is released over this one.</summary>
public interface IDropHandler { void OnDrop(PointerEvent pointer); }

public interface IScrollHandler { void OnScroll(PointerEvent pointer); }

/// <summary>Receives an event when the object gets the keyboard focus.</summary>
public interface ISelectHandler { void OnSelect(UIEvent data); }

public interface IDeselectHandler { void OnDeselect(UIEvent data); }

public interface IMoveHandler { void OnMove(MoveEvent move); }

public interface ISubmitHandler { void OnSubmit(UIEvent data); }

public interface ICancelHandler { void OnCancel(UIEvent data); }
