/*
 * Delivers interface events to the components of game objects. Send gathers the active components
 * that handle an event kind into a list, then calls them one by one through Call. SendUpwards
 * first picks a single object with FindHandler, which climbs the parents, and then hands it to
 * Send. Both paths rest on the same Handles test, so an object that is found has a component to
 * call. The only shared state is a stack of emptied lists for reuse.
 */
namespace Engine.UI.Events;

/// <summary>Sends interface events, such as clicks, to the components that handle them.</summary>
[Exposed]
public static class UIEvents
{
    /// <summary>
    /// A stack rather than a single list, because a handler may send another event while an outer
    /// Send is still looping over its own list. It has no lock, so calls must not overlap on
    /// several threads.
    /// </summary>
    private static readonly Stack<List<Behaviour>> spareLists = new();

    /// <summary>Sends an event to all components of an object that handle it. False when there are none, or the object is null or inactive.</summary>
    [Exposed]
    public static bool Send(GameObject? target, EventKind kind, UIEvent data)
    {
        if (target.OrNull() is not { ActiveInHierarchy: true } live) return false;
        var listeners = spareLists.TryPop(out var spare) ? spare : [];
        Collect(live, kind, listeners);
        // Taken before the calls, so the result is true even if handlers throw or are skipped.
        // With three listeners where the first disables the second, the first and third run.
        bool any = listeners.Count > 0;
        foreach (var listener in listeners)
        {
            // A previous handler may have disabled or destroyed it.
            if (!listener || !listener.IsActiveAndEnabled) continue;
            // An exception ends only this listener's turn. The others still get the event, and
            // callers such as PointerTracker can finish updating their state.
            try
            {
                Call(listener, kind, data);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, listener);
            }
        }

        // Collect only appends, so a list must be empty before it goes back, or old listeners
        // would get the next event.
        listeners.Clear();
        spareLists.Push(listeners);
        return any;
    }

    /// <summary>Sends an event to the nearest object that handles it, from the given one upwards. Returns that object, or null for none.</summary>
    [Exposed]
    public static GameObject? SendUpwards(GameObject? start, EventKind kind, UIEvent data)
    {
        // Only this object gets the event; its parents don't, whether or not the event is marked
        // as used.
        var target = FindHandler(start, kind);
        Send(target, kind, data);
        return target;
    }

    /// <summary>Returns the nearest object with a handler for an event, from the given one upwards; null if there is none.</summary>
    [Exposed]
    public static GameObject? FindHandler(GameObject? start, EventKind kind)
    {
        // For a label inside a button, a click starts at the label, finds no handler there and
        // returns the button.
        for (var at = start.OrNull()?.Transform; at is not null; at = at.Parent)
            if (Handles(at.GameObject, kind)) return at.GameObject;
        return null;
    }

    private static bool Handles(GameObject target, EventKind kind)
    {
        var components = target.Components;
        for (int i = 0; i < components.Count; i++)
            if (components[i] is Behaviour { IsActiveAndEnabled: true } behaviour && Handles(behaviour, kind)) return true;
        return false;
    }

    /// <summary>
    /// Appends in component order, which is also the order of the calls.
    /// </summary>
    private static void Collect(GameObject target, EventKind kind, List<Behaviour> into)
    {
        var components = target.Components;
        for (int i = 0; i < components.Count; i++)
            if (components[i] is Behaviour { IsActiveAndEnabled: true } behaviour && Handles(behaviour, kind)) into.Add(behaviour);
    }

    /// <summary>
    /// Each arm must match one in Call, whose interface casts rely on this test. A kind missing
    /// here is never delivered.
    /// </summary>
    private static bool Handles(Behaviour target, EventKind kind) => kind switch
    {
        EventKind.PointerEnter => target is IPointerEnterHandler,
        EventKind.PointerExit => target is IPointerExitHandler,
        EventKind.PointerDown => target is IPointerDownHandler,
        EventKind.PointerUp => target is IPointerUpHandler,
        EventKind.PointerClick => target is IPointerClickHandler,
        EventKind.BeginDrag => target is IBeginDragHandler,
        EventKind.Drag => target is IDragHandler,
        EventKind.EndDrag => target is IEndDragHandler,
        EventKind.Drop => target is IDropHandler,
        EventKind.Scroll => target is IScrollHandler,
        EventKind.Select => target is ISelectHandler,
        EventKind.Deselect => target is IDeselectHandler,
        EventKind.Move => target is IMoveHandler,
        EventKind.Submit => target is ISubmitHandler,
        EventKind.Cancel => target is ICancelHandler,
        _ => false,
    };

    /// <summary>
    /// Pointer kinds need a PointerEvent and Move a MoveEvent. Another type fails the cast, which
    /// Send logs for each listener.
    /// </summary>
    private static void Call(Behaviour target, EventKind kind, UIEvent data)
    {
        switch (kind)
        {
            case EventKind.PointerEnter: ((IPointerEnterHandler)target).OnPointerEnter((PointerEvent)data); break;
            case EventKind.PointerExit: ((IPointerExitHandler)target).OnPointerExit((PointerEvent)data); break;
            case EventKind.PointerDown: ((IPointerDownHandler)target).OnPointerDown((PointerEvent)data); break;
            case EventKind.PointerUp: ((IPointerUpHandler)target).OnPointerUp((PointerEvent)data); break;
            case EventKind.PointerClick: ((IPointerClickHandler)target).OnPointerClick((PointerEvent)data); break;
            case EventKind.BeginDrag: ((IBeginDragHandler)target).OnBeginDrag((PointerEvent)data); break;
            case EventKind.Drag: ((IDragHandler)target).OnDrag((PointerEvent)data); break;
            case EventKind.EndDrag: ((IEndDragHandler)target).OnEndDrag((PointerEvent)data); break;
            case EventKind.Drop: ((IDropHandler)target).OnDrop((PointerEvent)data); break;
            case EventKind.Scroll: ((IScrollHandler)target).OnScroll((PointerEvent)data); break;
            case EventKind.Select: ((ISelectHandler)target).OnSelect(data); break;
            case EventKind.Deselect: ((IDeselectHandler)target).OnDeselect(data); break;
            case EventKind.Move: ((IMoveHandler)target).OnMove((MoveEvent)data); break;
            case EventKind.Submit: ((ISubmitHandler)target).OnSubmit(data); break;
            case EventKind.Cancel: ((ICancelHandler)target).OnCancel(data); break;
        }
    }
}
