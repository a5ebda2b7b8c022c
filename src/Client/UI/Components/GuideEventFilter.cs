using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;

namespace KX.Utility;

/// <summary>Intercepts pointer events in its area, and sends them to the target of a tutorial, wherever that is.</summary>
[Exposed]
public sealed class GuideEventFilter : Behaviour,
    IPointerClickHandler, IPointerDownHandler, IPointerUpHandler, IPointerEnterHandler, IPointerExitHandler,
    IBeginDragHandler, IDragHandler, IEndDragHandler, ISelectHandler, IDeselectHandler, IMoveHandler
{
    private GameObject? guideTarget;
    private PointerEvent pressing = new();
    private bool isHeld;

    /// <summary>
    /// The tutorial's target at the start of the last press. Still receives the click if the callback of the release sets the next target. Null if
    /// the target was removed or replaced while it was pressed.
    /// </summary>
    private GameObject? pressedTarget;

    /// <summary>Whether a press is in progress, including the click and the end of the drag that follow the release.</summary>
    private bool isInPress;
    private bool isInDrag;

    // ---- Callbacks. They are raised even if there is no target -----------------------------------------------

    [Exposed] public Action? actionClick { get; set; }

    [Exposed] public Action? actionPointDown { get; set; }

    [Exposed] public Action? actionPointUp { get; set; }

    [Exposed] public Action? actionDrag { get; set; }

    [Exposed] public Action? actionBeginDrag { get; set; }

    [Exposed] public Action? actionEndDrag { get; set; }

    [Exposed] public Action? actionPointEnter { get; set; }

    [Exposed] public Action? actionPointExit { get; set; }

    [Exposed] public Action? actionSelect { get; set; }

    [Exposed] public Action? actionDeselect { get; set; }

    [Exposed] public Action? actionMove { get; set; }

    /// <summary>The root canvas of the interface.</summary>
    [Exposed] public Canvas? uiRootCanvas => field.OrNull() ?? (field = GameObject.Find("UICanvas").OrNull()?.GetComponent<Canvas>());

    /// <summary>The panel that contains the filter.</summary>
    [Exposed] public Transform? guideRoot => field.OrNull() ?? (field = FindPanel(Transform));

    // ---- Target ----------------------------------------------------------------------------------------------

    [Exposed]
    public void SetGuideTarget(GameObject? go)
    {
        ReleaseGuideTarget();
        guideTarget = go;
    }

    /// <summary>
    /// Removes the target, and raises <see cref="actionPointUp"/>. Before that, the target gets a pointer-up event, even if it isn't pressed. A drag
    /// is ended, too.
    /// </summary>
    [Exposed]
    public void ReleaseGuideTarget()
    {
        var released = guideTarget;
        if (!released) return;
        // Cleared before the callbacks of the button and of this filter, since both may set the next target.
        guideTarget = null;
        EndPress(released, isHeld: true);
        actionPointUp?.Invoke();
    }

    /// <summary>Clicks a button, or sends any other object a pointer-up event. Independent of the tutorial's target.</summary>
    [Exposed]
    public void TriggerBtnEvent(GameObject? go)
    {
        if (!go) return;
        if (go.GetComponent<UIButton>() is { } button) button.OnPointerClick(new PointerEvent());
        else UIEvents.Send(go, EventKind.PointerUp, new PointerEvent());
    }

    [Exposed] public void InvokePointDown() => Press(new PointerEvent());

    [Exposed]
    public void InvokePointUp()
    {
        var pointer = isHeld ? pressing : new PointerEvent();
        isHeld = false;
        Forward(EventKind.PointerUp, pointer, actionPointUp);
    }

    [Exposed] public void InvokePointClick() => Forward(EventKind.PointerClick, new PointerEvent(), actionClick);

    /// <summary>Returns the foremost panel at the position of the filter, except the filter's own one. Returns null if there is none.</summary>
    [Exposed]
    public Transform? GetCastUIRoot()
    {
        if (uiRootCanvas.OrNull()?.Camera.OrNull() is not { } camera || EventSystem.Current is not { } events) return null;
        var point = camera.WorldToScreenPoint(Transform.Position);
        var hits = new List<Graphic>();
        events.FindHits(new Vector2(point.X, point.Y), hits);
        return hits.Select(hit => FindPanel(hit.Transform)).FirstOrDefault(panel => panel && panel != guideRoot);
    }

    // ---- Intercepted events ----------------------------------------------------------------------------------

    /// <summary>Forwards a click to the object that received the press. Raises <see cref="actionClick"/> unless the click ends a drag.</summary>
    [Exposed]
    public void OnPointerClick(PointerEvent pointer)
    {
        var target = PressTarget;
        // After a drag, its end event follows the click.
        isInPress &= isInDrag;
        Forward(target, EventKind.PointerClick, pointer, pointer.IsDragging ? null : actionClick);
    }

    [Exposed]
    public void OnPointerDown(PointerEvent pointer)
    {
        (pressedTarget, isInPress, isInDrag) = (guideTarget, true, false);
        Press(pointer);
    }

    [Exposed]
    public void OnPointerUp(PointerEvent pointer)
    {
        isHeld = false;
        Forward(PressTarget, EventKind.PointerUp, pointer, actionPointUp);
    }

    [Exposed] public void OnDrag(PointerEvent pointer) => Forward(PressTarget, EventKind.Drag, pointer, actionDrag);

    [Exposed]
    public void OnBeginDrag(PointerEvent pointer)
    {
        (pressedTarget, isInPress, isInDrag) = (PressTarget, true, true);
        Forward(pressedTarget, EventKind.BeginDrag, pointer, actionBeginDrag);
    }

    [Exposed]
    public void OnEndDrag(PointerEvent pointer)
    {
        var target = PressTarget;
        isInPress = isInDrag = false;
        Forward(target, EventKind.EndDrag, pointer, actionEndDrag);
    }

    [Exposed] public void OnPointerEnter(PointerEvent pointer) => Forward(EventKind.PointerEnter, pointer, actionPointEnter);

    [Exposed] public void OnPointerExit(PointerEvent pointer) => Forward(EventKind.PointerExit, pointer, actionPointExit);

    [Exposed] public void OnSelect(UIEvent data) => Forward(EventKind.Select, data, actionSelect);

    [Exposed] public void OnDeselect(UIEvent data) => Forward(EventKind.Deselect, data, actionDeselect);

    [Exposed] public void OnMove(MoveEvent move) => Forward(EventKind.Move, move, actionMove);

    protected override void OnDisable() => EndPress(guideTarget, isHeld);

    private GameObject? PressTarget => isInPress ? pressedTarget : guideTarget;

    private void Press(PointerEvent pointer)
    {
        (pressing, isHeld) = (pointer, true);
        Forward(EventKind.PointerDown, pointer, actionPointDown);
    }

    /// <summary>Ends a press when the target is removed or the filter disabled: sends the target the end of its drag, if any.</summary>
    /// <param name="isHeld">Whether to send a pointer-up event, too.</param>
    private void EndPress(GameObject? target, bool isHeld)
    {
        var dragged = isInDrag ? pressedTarget : null;
        if (this.isHeld || isInDrag) pressedTarget = null;
        this.isHeld = false;
        if (isHeld) UIEvents.Send(target, EventKind.PointerUp, pressing);
        UIEvents.Send(dragged, EventKind.EndDrag, pressing);
    }

    private void Forward(EventKind kind, UIEvent data, Action? tell) => Forward(guideTarget, kind, data, tell);

    private static void Forward(GameObject? target, EventKind kind, UIEvent data, Action? tell)
    {
        UIEvents.Send(target, kind, data);
        tell?.Invoke();
    }

    /// <summary>
    /// Returns the panel that contains an object, or null. Panels are the children of the layers, which are children of the root canvas.
    /// </summary>
    private Transform? FindPanel(Transform? part)
    {
        if (uiRootCanvas is not { } canvas) return null;
        while (part && part!.Parent?.Parent != canvas.Transform) part = part.Parent;
        return part;
    }
}
