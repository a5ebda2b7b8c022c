namespace Engine.UI.Events;

// What a component can hear. Those of an object hear of it in the order in which they were added; if none listens, most
// kinds go on to the parent.

/// <summary>The pointer came over the object, or something below it.</summary>
public interface IPointerEnterHandler { void OnPointerEnter(PointerEvent pointer); }

public interface IPointerExitHandler { void OnPointerExit(PointerEvent pointer); }

public interface IPointerDownHandler { void OnPointerDown(PointerEvent pointer); }

/// <summary>Wherever the pointer is by then, this goes to the object that was pressed.</summary>
public interface IPointerUpHandler { void OnPointerUp(PointerEvent pointer); }

/// <summary>Pressed and let go on the same object. Comes after the up.</summary>
public interface IPointerClickHandler { void OnPointerClick(PointerEvent pointer); }

public interface IBeginDragHandler { void OnBeginDrag(PointerEvent pointer); }

/// <summary>Needed for an object to be dragged at all.</summary>
public interface IDragHandler { void OnDrag(PointerEvent pointer); }

public interface IEndDragHandler { void OnEndDrag(PointerEvent pointer); }

/// <summary>Something was dragged here and let go.</summary>
public interface IDropHandler { void OnDrop(PointerEvent pointer); }

public interface IScrollHandler { void OnScroll(PointerEvent pointer); }

/// <summary>The object became the one that the keyboard goes to.</summary>
public interface ISelectHandler { void OnSelect(UIEvent data); }

public interface IDeselectHandler { void OnDeselect(UIEvent data); }

public interface IMoveHandler { void OnMove(MoveEvent move); }

public interface ISubmitHandler { void OnSubmit(UIEvent data); }

public interface ICancelHandler { void OnCancel(UIEvent data); }
