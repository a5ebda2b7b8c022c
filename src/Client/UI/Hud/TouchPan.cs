using Engine.Input;
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;
using Engine.UI.Tweens;
using KX.Core;

namespace Velmora.Panel;

/// <summary>A touch area that reports presses, drags, pinches and the mouse wheel.</summary>
[Exposed]
public class TouchPan : View,
    IPointerDownHandler, IPointerUpHandler, IPointerClickHandler, IPointerEnterHandler, IPointerExitHandler,
    IBeginDragHandler, IDragHandler, IEndDragHandler, IScrollHandler
{
    private static readonly List<BaseTween> tweens = [];

    /// <summary>The ids of the fingers that were pressed on this area, in the order of the presses. The last two take part in a pinch.</summary>
    private readonly List<int> fingers = [];

    private Vector2 lastFrameTouchPos;
    private PointerEvent? touch;

    // ---- Settings --------------------------------------------------------------------------------------------

    /// <summary>Whether a press on the area plays the tweens of its object and children from the start, and the release stops them.</summary>
    [Exposed] public bool autoTween = true;

    [Exposed] public float gustureDragSensitivity = 1;
    [Exposed] public float gustureZoomSensitivity = -1;

    /// <summary>Replaces <see cref="gustureDragSensitivity"/>, but only in the frame in which the left mouse button was pressed.</summary>
    [Exposed] public float mouseDragSensitivity = 3;

    [Exposed] public float mouseZoomSensitivity = -2;
    [Exposed] public bool useGusturePixelSizeAdjustment = true;

    /// <summary>A scroll view that receives the drags instead of the callbacks, unless <see cref="isDragItem"/> is set.</summary>
    [Exposed] public ScrollView? scroll;

    /// <summary>Whether the callbacks receive the drags instead of <see cref="scroll"/>. For draggable items of a scroll view.</summary>
    [Exposed] public bool isDragItem;

    /// <summary>Whether two fingers pinch. Drags are ignored meanwhile.</summary>
    [Exposed] public bool isInGestureZoom { get; set; }

    // ---- Callbacks -------------------------------------------------------------------------------------------

    [Exposed] public Action<PointerEvent>? actionPress { get; set; }

    [Exposed] public Action? actionRelease { get; set; }

    [Exposed] public Action? actionClick { get; set; }

    [Exposed] public Action? actionEnter { get; set; }

    [Exposed] public Action? actionExit { get; set; }

    /// <summary>Raised during a drag with the movement since the last frame, in pixels times the sensitivity.</summary>
    [Exposed] public Action<Vector2>? actionDrag { get; set; }

    [Exposed] public Action<Vector2>? actionDragBegin { get; set; }

    [Exposed] public Action<Vector2>? actionDragEnd { get; set; }

    /// <summary>
    /// Raised by a pinch, with the change of the distance between the fingers in pixels, and by the mouse wheel, with the number of notches. Both are
    /// multiplied by their sensitivity. By default, positive values zoom out.
    /// </summary>
    [Exposed] public Action<float>? actionZoom { get; set; }

    /// <summary>The position in pixels of the pointer that presses the area; after its release, the last position.</summary>
    [Exposed] public Vector2 pos => touch?.Position ?? lastFrameTouchPos;

    [Exposed] public Vector2 localPos => ((RectTransform)Transform).TryFindPoint(pos, out var point) ? point : default;

    /// <summary>
    /// Makes <see cref="pos"/> follow a pointer that was pressed on another element. Until the caller passes its release to
    /// <see cref="OnPointerUp"/>, presses on the area don't raise <see cref="actionPress"/>. Ends a pinch.
    /// </summary>
    [Exposed]
    public void SetEventData(PointerEvent pointer)
    {
        touch = pointer;
        isInGestureZoom = false;
    }

    // ---- Pointer events --------------------------------------------------------------------------------------

    [Exposed]
    public void OnPointerDown(PointerEvent pointer)
    {
        if (touch is null)
        {
            touch = pointer;
            lastFrameTouchPos = pointer.Position;
            actionPress?.Invoke(pointer);
        }

        if (pointer.PointerId >= 0 && !fingers.Contains(pointer.PointerId)) fingers.Add(pointer.PointerId);
        isInGestureZoom |= fingers.Count > 1;
        ForTweens(static tween => tween.Play());
    }

    [Exposed]
    public void OnPointerUp(PointerEvent pointer)
    {
        if (pointer == touch)
        {
            lastFrameTouchPos = pointer.Position;
            touch = null;
            actionRelease?.Invoke();
        }

        fingers.Remove(pointer.PointerId);
        isInGestureZoom &= fingers.Count > 1;
        PauseTween();
    }

    /// <summary>
    /// Raises <see cref="actionClick"/> for the left button only, although every button can drag. The end of a drag is not a click.
    /// </summary>
    [Exposed]
    public void OnPointerClick(PointerEvent pointer)
    {
        if (!pointer.IsDragging && pointer.Button == MouseButton.Left) actionClick?.Invoke();
    }

    [Exposed] public void OnPointerEnter(PointerEvent pointer) => actionEnter?.Invoke();

    [Exposed] public void OnPointerExit(PointerEvent pointer) => actionExit?.Invoke();

    [Exposed]
    public void OnBeginDrag(PointerEvent pointer)
    {
        if (isInGestureZoom) return;
        if (Scrolls) scroll!.OnBeginDrag(pointer);
        else actionDragBegin?.Invoke(pointer.Position);
    }

    [Exposed]
    public void OnDrag(PointerEvent pointer)
    {
        if (isInGestureZoom) return;
        if (Scrolls) scroll!.OnDrag(pointer);
        else actionDrag?.Invoke(pointer.Delta * (Mouse.WasPressed(MouseButton.Left) ? mouseDragSensitivity : gustureDragSensitivity));
    }

    [Exposed]
    public void OnEndDrag(PointerEvent pointer)
    {
        if (isInGestureZoom) return;
        if (Scrolls) scroll!.OnEndDrag(pointer);
        else actionDragEnd?.Invoke(pointer.Position);
    }

    [Exposed] public void OnScroll(PointerEvent pointer) => actionZoom?.Invoke(mouseZoomSensitivity * pointer.ScrollDelta.Y);

    [Exposed] public void PauseTween() => ForTweens(static tween => tween.PauseTween());

    private bool Scrolls => scroll && !isDragItem;

    // ---- Update ----------------------------------------------------------------------------------------------

    protected override void OnFrame()
    {
        if (isInGestureZoom) Pinch();
        if (touch is not null) lastFrameTouchPos = touch.Position;
    }

    protected override void OnDisable()
    {
        touch = null;
        fingers.Clear();
        isInGestureZoom = false;
        PauseTween();
    }

    protected override void OnDestroy()
    {
        actionPress = null;
        actionRelease = actionClick = null;
        actionDrag = actionDragBegin = actionDragEnd = null;
        actionZoom = null;
        base.OnDestroy();
    }

    /// <summary>
    /// Raises <see cref="actionZoom"/> when one of the last two pressed fingers has moved. Ends the pinch when one of them is missing.
    /// </summary>
    private void Pinch()
    {
        if (fingers.Count < 2 || !Touches.TryGetFinger(fingers[^1], out var first) || !Touches.TryGetFinger(fingers[^2], out var second))
        {
            isInGestureZoom = false;
            return;
        }

        if (first.Phase != TouchPhase.Moved && second.Phase != TouchPhase.Moved) return;
        float before = Vector2.Distance(first.Position - first.Delta, second.Position - second.Delta);
        actionZoom?.Invoke((Vector2.Distance(first.Position, second.Position) - before) * gustureZoomSensitivity);
    }

    private void ForTweens(Action<BaseTween> action)
    {
        if (!autoTween) return;
        tweens.Clear();
        GetComponentsInChildren(tweens, includeInactive: true);
        foreach (var tween in tweens)
            if (!tween.ignoreAutoTween) action(tween);
    }
}
