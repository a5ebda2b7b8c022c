using Engine.Input;

namespace Engine.UI.Events;

/// <summary>Translates mouse, touch and keyboard input to events of interface elements. While it is disabled, there are none.</summary>
[Exposed, FrameOrder(-1000)]
public sealed class EventSystem : Behaviour
{
    private const int MouseButtons = 3;

    /// <summary>Maximum number of focus changes at once, in case two controls keep selecting each other.</summary>
    private const int MaxFocusChanges = 8;

    private readonly Dictionary<int, PointerTracker> pointers = [];
    private readonly List<Graphic> hits = [];
    private readonly UIEvent selection = new();
    private readonly KeyNavigator keys;

    /// <summary>The object that has got the last select event, and no deselect event since.</summary>
    private GameObject? notified;

    /// <summary>Whether deselect and select events are being sent.</summary>
    private bool isNotifying;

    /// <summary>Whether <see cref="Selected"/> has been visible since it was selected.</summary>
    private bool wasSelectedVisible;

    /// <summary>Whether the last pointer was a finger. If so, the mouse cursor is ignored until the mouse moves, since touches move it, too.</summary>
    private bool isPointerTouch;

    public EventSystem() => keys = new KeyNavigator(this);

    /// <summary>The event system that was enabled last, even if it is disabled now. Null once it is destroyed.</summary>
    [Exposed] public static EventSystem? Current { get => field.OrNull(); private set; }

    /// <summary>The distance in pixels that a pressed pointer moves before a drag begins.</summary>
    [Exposed, Stored] public float DragThreshold { get; set; } = 8;

    /// <summary>The object with the keyboard focus; null for none.</summary>
    [Exposed] public GameObject? Selected { get; private set; }

    /// <summary>Whether the player is navigating by keyboard, so that the selected element is highlighted.</summary>
    [Exposed] public bool IsByKeys { get; internal set; }

    /// <summary>Whether the last input was by touch instead of mouse or keyboard. Text entry doesn't count, since its keys may be on the screen.</summary>
    [Exposed] public bool IsByTouch { get; private set; }

    /// <summary>Gives the keyboard focus to an object, or to none, and sends the deselect and select events.</summary>
    /// <remarks>
    /// If a handler of these events changes the focus again, the events of that change follow when all handlers have got the first ones. The last
    /// event that a control gets thus corresponds to its focus.
    /// </remarks>
    [Exposed]
    public void Select(GameObject? target)
    {
        if (Selected == target) return;
        (Selected, wasSelectedVisible) = (target.OrNull(), false);
        if (isNotifying) return;
        isNotifying = true;
        for (int i = 0; notified != Selected && i < MaxFocusChanges; i++)
        {
            selection.Renew();
            var old = notified;
            notified = null;
            UIEvents.Send(old, EventKind.Deselect, selection);
            notified = Selected;
            UIEvents.Send(notified, EventKind.Select, selection);
        }

        isNotifying = false;
    }

    /// <summary>Whether a pointer is over an interface element, so that the world behind ignores it.</summary>
    /// <param name="pointerId">The finger's id; -1 for the mouse.</param>
    [Exposed]
    public bool IsOverElement(int pointerId = -1) => pointers.TryGetValue(pointerId, out var tracker) && tracker.Pointer.Hit;

    /// <summary>Adds the elements that the pointer can hit at a screen position to a list, topmost first.</summary>
    [Exposed]
    public void FindHits(Vector2 screenPoint, List<Graphic> into) => CanvasRegistry.FindHits(screenPoint, into);

    /// <summary>Returns whether a developer tool covers a screen position, so that the pointer hits no element there.</summary>
    internal static Func<Vector2, bool>? IsCovered { get; set; }

    internal Graphic? FindHit(Vector2 screenPoint)
    {
        hits.Clear();
        if (IsCovered?.Invoke(screenPoint) == true) return null;
        FindHits(screenPoint, hits);
        return hits.Count > 0 ? hits[0] : null;
    }

    internal void Process(int pointerId, in PointerState state)
    {
        if (!pointers.TryGetValue(pointerId, out var tracker)) pointers[pointerId] = tracker = new PointerTracker(this, pointerId);
        if (state.Pressed) IsByKeys = false;
        tracker.Process(state);
    }

    protected internal override void OnEnable() => Current = this;

    protected internal override void OnDisable() => CancelPointers();

    protected internal override void OnAppFocus(bool focused)
    {
        if (!focused) CancelPointers();
    }

    protected internal override void OnFrame()
    {
        if (Touches.Count > 0) IsByTouch = isPointerTouch = true;
        else if (Mouse.Delta != default) IsByTouch = isPointerTouch = false;
        else if (Keyboard.AnyPressed && !TextEntry.IsOn) IsByTouch = false;
        if (isPointerTouch) ProcessTouches();
        else ProcessMouse();
        DeselectHidden();
        keys.Process();
    }

    /// <summary>Takes the focus from a hidden control, since Return would press it. A control that grows from a scale of 0 keeps it.</summary>
    private void DeselectHidden()
    {
        if (Selected.OrNull() is not { } selected) return;
        bool isVisible = selected.ActiveInHierarchy && selected.Transform.WorldScale != Vector3.Zero;
        if (!isVisible && (wasSelectedVisible || !selected.ActiveInHierarchy)) Select(null);
        else wasSelectedVisible |= isVisible;
    }

    private void ProcessTouches()
    {
        // Ends what the mouse has pressed, since it would never get a release.
        for (int i = 0; i < MouseButtons; i++)
            if (pointers.TryGetValue(-1 - i, out var mouse)) mouse.Cancel();
        for (int i = 0; i < Touches.Count; i++)
        {
            var touch = Touches.Get(i);
            bool ended = touch.Phase is TouchPhase.Ended or TouchPhase.Cancelled;
            Process(touch.FingerId, new PointerState(touch.Position, touch.Phase == TouchPhase.Began, ended, HasLeft: ended, Cancelled: touch.Phase == TouchPhase.Cancelled));
        }
    }

    private void ProcessMouse()
    {
        for (int i = 0; i < MouseButtons; i++)
        {
            var button = (MouseButton)i;
            // Only the left button is used for hovering and scrolling. The others are processed while they are pressed.
            if (i > 0 && !Mouse.IsHeld(button) && !Mouse.WasPressed(button) && !Mouse.WasReleased(button)) continue;
            bool isHeld = Mouse.IsHeld(button);
            Process(-1 - i, new PointerState(Mouse.Position, Mouse.WasPressed(button), Mouse.WasReleased(button) && !isHeld, i == 0 ? Mouse.Wheel : default, HasLeft: i > 0 && !isHeld));
        }
    }

    /// <summary>Ends all presses and drags without a click, and sends exit events for the elements under the pointers.</summary>
    private void CancelPointers()
    {
        foreach (var tracker in pointers.Values) tracker.Process(new PointerState(tracker.Pointer.Position, Cancelled: true));
    }
}
