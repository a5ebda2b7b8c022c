using Engine.Input;

namespace Engine.UI.Events;

/// <summary>Watches mouse, fingers and keys for the interface. Switched off, the interface hears nothing.</summary>
[Exposed, FrameOrder(-1000)]
public sealed class EventSystem : Behaviour
{
    private const int MouseButtons = 3;

    private readonly Dictionary<int, PointerTracker> pointers = [];
    private readonly List<Graphic> hits = [];
    private readonly UIEvent selection = new();
    private readonly KeyNavigator keys;

    public EventSystem() => keys = new KeyNavigator(this);

    /// <summary>The one that is switched on, or was last.</summary>
    [Exposed] public static EventSystem? Current { get => field.OrNull(); private set; }

    /// <summary>Pixels that a pressed pointer may stray before it counts as dragging.</summary>
    [Exposed, Stored] public float DragThreshold { get; set; } = 8;

    /// <summary>The object that the keyboard goes to.</summary>
    [Exposed] public GameObject? Selected { get; private set; }

    /// <summary>The player finds their way by keys at the moment, so the selected element is to be marked.</summary>
    [Exposed] public bool IsByKeys { get; internal set; }

    /// <summary>The player uses fingers at the moment, not the mouse.</summary>
    [Exposed] public bool IsByTouch { get; private set; }

    /// <summary>Makes an object the one that the keyboard goes to, or none.</summary>
    [Exposed]
    public void Select(GameObject? target)
    {
        if (Selected == target) return;
        var old = Selected;
        Selected = target.OrNull();
        selection.Renew();
        UIEvents.Send(old, EventKind.Deselect, selection);
        if (Selected == target) UIEvents.Send(target, EventKind.Select, selection);
    }

    /// <summary>Whether a pointer is over an element: what it does then is no matter of the world behind.</summary>
    [Exposed]
    public bool IsOverElement(int pointerId = -1) => pointers.TryGetValue(pointerId, out var tracker) && tracker.Pointer.Hit;

    /// <summary>All elements at a point of the screen that can be hit, front first.</summary>
    [Exposed]
    public void FindHits(Vector2 screenPoint, List<Graphic> into) => CanvasRegistry.FindHits(screenPoint, into);

    /// <summary>Whether something else lies over a point of the screen.</summary>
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

    protected internal override void OnDisable() => LetGo();

    protected internal override void OnAppFocus(bool focused)
    {
        if (!focused) LetGo();
    }

    protected internal override void OnFrame()
    {
        // A finger moves the mouse too. What it left behind hovers over nothing until a real mouse moves.
        if (Touches.Count > 0) IsByTouch = true;
        else if (Mouse.Delta != default) IsByTouch = false;
        if (IsByTouch) ProcessTouches();
        else ProcessMouse();
        keys.Process();
    }

    private void ProcessTouches()
    {
        // What the mouse holds would never hear of the release.
        for (int i = 0; i < MouseButtons; i++)
            if (pointers.TryGetValue(-1 - i, out var mouse)) mouse.GiveUp();
        for (int i = 0; i < Touches.Count; i++)
        {
            var touch = Touches.Get(i);
            bool ended = touch.Phase is TouchPhase.Ended or TouchPhase.Cancelled;
            Process(touch.FingerId, new PointerState(touch.Position, touch.Phase == TouchPhase.Began, ended, Left: ended, Cancelled: touch.Phase == TouchPhase.Cancelled));
        }
    }

    private void ProcessMouse()
    {
        for (int i = 0; i < MouseButtons; i++)
        {
            var button = (MouseButton)i;
            // Only the left button hovers and scrolls; the others come to life when they are pressed.
            if (i > 0 && !Mouse.IsHeld(button) && !Mouse.WasPressed(button) && !Mouse.WasReleased(button)) continue;
            Process(-1 - i, new PointerState(Mouse.Position, Mouse.WasPressed(button), Mouse.WasReleased(button), i == 0 ? Mouse.Wheel : default, Left: i > 0 && !Mouse.IsHeld(button)));
        }
    }

    /// <summary>Ends what the pointers were doing, without a click.</summary>
    private void LetGo()
    {
        foreach (var tracker in pointers.Values) tracker.Process(new PointerState(tracker.Pointer.Position, Cancelled: true));
    }
}
