using Engine.Input;
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;
using Engine.UI.Tweens;
using KX.Core;
using KX.Manager;

namespace Velmora.Panel;

/// <summary>A piece of the screen that takes presses, drags, pinches and the wheel, and hands them on.</summary>
[Exposed]
public class TouchPan : View,
    IPointerDownHandler, IPointerUpHandler, IPointerClickHandler, IPointerEnterHandler, IPointerExitHandler,
    IBeginDragHandler, IDragHandler, IEndDragHandler, IScrollHandler
{
    private static readonly List<BaseTween> tweens = [];

    /// <summary>The fingers that went down here, in their order. Others on the screen have no say.</summary>
    private readonly List<int> fingers = [];

    private Vector2 lastFrameTouchPos;
    private PointerEvent? touch;

    // ---- How it answers --------------------------------------------------------------------------------------

    /// <summary>Whether it plays the tweens below while it is pressed.</summary>
    [Exposed] public bool autoTween = true;

    [Exposed] public float gustureDragSensitivity = 1;
    [Exposed] public float gustureZoomSensitivity = -1;

    /// <summary>For what the mouse moves in the very frame in which its button goes down.</summary>
    [Exposed] public float mouseDragSensitivity = 3;

    [Exposed] public float mouseZoomSensitivity = -2;
    [Exposed] public bool useGusturePixelSizeAdjustment = true;

    /// <summary>Takes the drags instead of those who listen.</summary>
    [Exposed] public ScrollView? scroll;

    /// <summary>Something on the list is dragged, not the list.</summary>
    [Exposed] public bool isDragItem;

    /// <summary>Two fingers pinch. Drags have to wait meanwhile.</summary>
    [Exposed] public bool isInGestureZoom { get; set; }

    // ---- Who listens -----------------------------------------------------------------------------------------

    [Exposed] public Action<PointerEvent>? actionPress { get; set; }

    [Exposed] public Action? actionRelease { get; set; }

    [Exposed] public Action? actionClick { get; set; }

    [Exposed] public Action? actionEnter { get; set; }

    [Exposed] public Action? actionExit { get; set; }

    /// <summary>Pixels since the last frame.</summary>
    [Exposed] public Action<Vector2>? actionDrag { get; set; }

    [Exposed] public Action<Vector2>? actionDragBegin { get; set; }

    [Exposed] public Action<Vector2>? actionDragEnd { get; set; }

    /// <summary>Above 0 it goes away.</summary>
    [Exposed] public Action<float>? actionZoom { get; set; }

    /// <summary>Where the pointer is that holds the pad, or was last, in pixels.</summary>
    [Exposed] public Vector2 pos => touch?.Position ?? lastFrameTouchPos;

    [Exposed] public Vector2 localPos => Facade.GetManager<UIManager>().ScreenPointToLocalPoint((RectTransform)Transform, pos);

    /// <summary>Hands a pointer over to the pad that went down elsewhere.</summary>
    [Exposed]
    public void SetEventData(PointerEvent pointer)
    {
        touch = pointer;
        isInGestureZoom = false;
    }

    // ---- What pointers do ------------------------------------------------------------------------------------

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

    /// <summary>Only the left button clicks, while any of them drags.</summary>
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

    // ---- Each frame ------------------------------------------------------------------------------------------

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

    /// <summary>Tells by how much the last two fingers have come closer.</summary>
    private void Pinch()
    {
        if (fingers.Count < 2 || Find(fingers[^1]) is not { } first || Find(fingers[^2]) is not { } second)
        {
            isInGestureZoom = false;
            return;
        }

        if (first.Phase != TouchPhase.Moved && second.Phase != TouchPhase.Moved) return;
        float before = Vector2.Distance(first.Position - first.Delta, second.Position - second.Delta);
        actionZoom?.Invoke((Vector2.Distance(first.Position, second.Position) - before) * gustureZoomSensitivity);
    }

    private static Touch? Find(int finger)
    {
        for (int i = 0; i < Touches.Count; i++)
            if (Touches.Get(i) is var found && found.FingerId == finger) return found;
        return null;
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
