using Engine.UI.Controls;

namespace Engine.UI.Events;

/// <summary>Tracks one pointer and sends its events to the elements in a fixed order.</summary>
/// <remarks>
/// The order within a frame: exit, enter, scroll, down, begin drag, drag, up, click or drop, end drag; a lifted finger then exits. Pressed and
/// dragged objects get their up and end drag events even if the pointer is elsewhere by then. Destroyed and inactive objects get no events.
/// </remarks>
internal sealed class PointerTracker(EventSystem system, int pointerId)
{
    private const double DoubleClickTime = 0.3;

    private readonly List<GameObject> over = [];

    public PointerEvent Pointer { get; } = new() { PointerId = pointerId, Button = pointerId >= 0 ? 0 : (Input.MouseButton)(-1 - pointerId) };

    public void Process(in PointerState state)
    {
        // Since the last frame, the pointer was released and pressed again.
        if (state.Pressed && (Pointer.Pressed || Pointer.Dragged)) Process(new PointerState(state.Position, Released: true));

        Pointer.Renew();
        Pointer.Delta = state.Pressed && pointerId >= 0 ? default : state.Position - Pointer.Position;
        Pointer.Position = state.Position;
        Pointer.ScrollDelta = state.Scroll;
        Pointer.Hit = system.FindHit(state.Position);

        Hover(Pointer.HitObject);
        if (state.Scroll != default) UIEvents.SendUpwards(Pointer.HitObject, EventKind.Scroll, Pointer);
        if (state.Pressed) Press();
        if (Pointer.Delta != default) Drag();
        if (state.Released || state.Cancelled) Release(state.Cancelled);
        if (state.HasLeft || state.Cancelled) Leave();
    }

    /// <summary>Cancels a press or drag, and ends hovering.</summary>
    public void Cancel()
    {
        if (Pointer.Pressed || Pointer.Dragged) Process(new PointerState(Pointer.Position, Cancelled: true));
        else Leave();
    }

    /// <summary>Sends exit events for all objects under the pointer.</summary>
    private void Leave()
    {
        Pointer.Hit = null;
        Hover(null);
    }

    // ---- Hovering --------------------------------------------------------------------------------------------

    private void Hover(GameObject? hit)
    {
        over.Clear();
        for (var at = hit.OrNull()?.Transform; at is not null; at = at.Parent) over.Add(at.GameObject);

        var entered = Pointer.Entered;
        if (entered.Count == over.Count && (over.Count == 0 || entered[0] == over[0])) return;
        for (int i = 0; i < entered.Count; i++)
        {
            if (over.Contains(entered[i])) continue;
            var left = entered[i];
            entered.RemoveAt(i--);
            UIEvents.Send(left, EventKind.PointerExit, Pointer);
        }

        // A handler may disable the event system, which clears the list.
        for (int i = over.Count - 1; i >= 0 && i < over.Count; i--)
        {
            if (entered.Contains(over[i])) continue;
            entered.Insert(0, over[i]);
            UIEvents.Send(over[i], EventKind.PointerEnter, Pointer);
        }
    }

    // ---- Press, drag, release --------------------------------------------------------------------------------

    private void Press()
    {
        var hit = Pointer.HitObject;
        Pointer.PressHit = Pointer.Hit;
        Pointer.PressPosition = Pointer.Position;
        Pointer.IsDragging = false;
        Pointer.MayClick = true;
        if (system.Selected != UIEvents.FindHandler(hit, EventKind.Select)) system.Select(null);

        double now = Time.UnscaledTime;
        var pressed = UIEvents.FindHandler(hit, EventKind.PointerDown) ?? UIEvents.FindHandler(hit, EventKind.PointerClick);
        bool isRepeated = pressed && pressed == Pointer.LastPressed && now - Pointer.PressTime < DoubleClickTime;
        Pointer.ClickCount = isRepeated ? Pointer.ClickCount + 1 : 1;
        Pointer.PressTime = now;
        Pointer.LastPressed = Pointer.Pressed = pressed;
        Pointer.Dragged = UIEvents.FindHandler(hit, EventKind.Drag);
        // Stop all lists around the pressed element. Otherwise, it would move away before the release.
        for (var at = hit.OrNull()?.Transform; at is not null; at = at.Parent) at.GetComponent<ScrollView>().OrNull()?.StopMovement();
        UIEvents.Send(pressed, EventKind.PointerDown, Pointer);
    }

    private void Drag()
    {
        if (!Pointer.Dragged) return;
        if (!Pointer.IsDragging)
        {
            float distance = Vector2.Distance(Pointer.Position, Pointer.PressPosition);
            if (distance < system.DragThreshold) return;
            Pointer.IsDragging = true;
            // The drag begins where the threshold was crossed, so that the length of a drag doesn't depend on the frame rate.
            var position = Pointer.Position;
            Pointer.Position = Vector2.Lerp(Pointer.PressPosition, position, system.DragThreshold / distance);
            Pointer.Delta = position - Pointer.Position;
            UIEvents.Send(Pointer.Dragged, EventKind.BeginDrag, Pointer);
            Pointer.Position = position;
        }

        if (Pointer.Pressed && Pointer.Pressed != Pointer.Dragged)
        {
            // A scroll list takes over from the button inside it: the press is the start of a drag, not a click.
            var pressed = Pointer.Pressed;
            Pointer.Pressed = null;
            Pointer.MayClick = false;
            UIEvents.Send(pressed, EventKind.PointerUp, Pointer);
        }

        UIEvents.Send(Pointer.Dragged, EventKind.Drag, Pointer);
    }

    private void Release(bool cancelled)
    {
        var hit = Pointer.HitObject;
        var (pressed, dragged, wasDragging) = (Pointer.Pressed, Pointer.Dragged, Pointer.IsDragging);
        Pointer.Pressed = null;
        Pointer.Dragged = null;
        UIEvents.Send(pressed, EventKind.PointerUp, Pointer);
        if (!cancelled && pressed && Pointer.MayClick && pressed == UIEvents.FindHandler(hit, EventKind.PointerClick))
            UIEvents.Send(pressed, EventKind.PointerClick, Pointer);
        else if (!cancelled && wasDragging)
            UIEvents.SendUpwards(hit, EventKind.Drop, Pointer);

        if (wasDragging) UIEvents.Send(dragged, EventKind.EndDrag, Pointer);
        Pointer.IsDragging = false;
        Pointer.PressHit = null;
    }
}
