using Engine.UI.Events;

namespace Engine.UI.Controls;

/// <summary>Scrolls content that is larger than the view: by dragging, mouse wheel or scroll bars.</summary>
[Exposed]
public class ScrollView : RectBehaviour, IPointerDownHandler, IBeginDragHandler, IDragHandler, IEndDragHandler, IScrollHandler
{
    /// <summary>The time constant, in seconds, of the exponential moving average for the velocity at the end of a drag.</summary>
    private const float VelocityMemory = 0.06f;

    private Vector2 velocity;

    /// <summary>The movement during the last moments of a drag, and the seconds that it took. Older movement counts less.</summary>
    private (Vector2 Distance, float Time) recentDrag;

    private Vector2 dragStart;
    private Vector2 contentStart;
    private Vector2 lastPosition;
    private Vector2 lastSize;
    private Vector2 wheelTarget;
    private bool isWheeling;

    /// <summary>The pointer that drags the content; null if none does.</summary>
    private PointerEvent? dragging;

    /// <summary>Raised at the end of a frame in which the content has moved or the view was resized. Unlike <see cref="ValueChanged"/>, it can have
    /// several handlers.</summary>
    public event Action? Moved;

    /// <summary>The scroll callback: receives <see cref="NormalizedPosition"/> after each <see cref="Moved"/>.</summary>
    [Exposed] public Action<Vector2>? ValueChanged { get; set; }

    [Exposed, Stored] public RectTransform? Content { get; set; }

    /// <summary>The rectangle that shows the content; null for the scroll view's own.</summary>
    [Exposed, Stored] public RectTransform? Viewport { get; set; }

    [Exposed, Stored] public bool Horizontal { get; set; } = true;

    [Exposed, Stored] public bool Vertical { get; set; } = true;

    [Exposed, Stored] public MovementType MovementType { get; set; } = MovementType.Elastic;

    /// <summary>The seconds in which content that was pulled too far springs back by about 60 %.</summary>
    [Exposed, Stored] public float Elasticity { get; set; } = 0.1f;

    /// <summary>Whether the content continues to move after a drag.</summary>
    [Exposed, Stored] public bool Inertia { get; set; } = true;

    /// <summary>The fraction of the speed that remains after one second of inertia.</summary>
    [Exposed, Stored] public float DecelerationRate { get; set; } = 0.135f;

    /// <summary>The distance per notch of the mouse wheel, in units of the interface.</summary>
    [Exposed, Stored] public float ScrollSensitivity { get; set; } = 60;

    [Exposed, Stored] public ScrollBar? HorizontalBar { get; set; }

    [Exposed, Stored] public ScrollBar? VerticalBar { get; set; }

    /// <summary>The velocity of the content during a drag or by inertia, in units per second.</summary>
    [Exposed]
    public Vector2 Velocity
    {
        get => velocity;
        set => velocity = value;
    }

    /// <summary>The scroll position: (0, 0) at the lower left end of the content, (1, 1) at the upper right one.</summary>
    [Exposed]
    public Vector2 NormalizedPosition
    {
        get
        {
            if (!TryGetBounds(out var view, out var content)) return Vector2.Zero;
            return new Vector2(
                content.Width <= view.Width ? 0 : (view.X - content.X) / (content.Width - view.Width),
                content.Height <= view.Height ? 1 : (view.Y - content.Y) / (content.Height - view.Height));
        }
        set
        {
            if (!TryGetBounds(out var view, out var content)) return;
            var hidden = Vector2.Max(Vector2.Zero, content.Size - view.Size);
            var change = (view.Min - (hidden * value)) - content.Min;
            SetContentPosition(Content!.AnchoredPosition + new Vector2(Horizontal ? change.X : 0, Vertical ? change.Y : 0));
        }
    }

    /// <summary>The <see cref="Viewport"/> or, without one, the scroll view's own rectangle.</summary>
    [Exposed] public RectTransform View => Viewport.OrNull() ?? RectTransform;

    /// <summary>Whether a pointer drags the content.</summary>
    protected bool IsDragged => dragging is not null;

    [Exposed]
    public virtual void StopMovement()
    {
        velocity = Vector2.Zero;
        isWheeling = false;
    }

    /// <summary>Returns the nearest position of the content that leaves no gap at its ends. Unrestricted views return every position unchanged.</summary>
    public Vector2 ClampToEnds(Vector2 position)
    {
        if (MovementType == MovementType.Unrestricted || !TryGetBounds(out var view, out var content)) return position;
        return position + GetExcess(view, Move(content, position - Content!.AnchoredPosition));
    }

    /// <summary>Raises <see cref="Moved"/> and calls <see cref="ValueChanged"/> immediately, in addition to the end of the frame.</summary>
    [Exposed]
    public void TellMoved()
    {
        Moved?.Invoke();
        ValueChanged?.Invoke(NormalizedPosition);
    }

    // ---- Input -----------------------------------------------------------------------------------------------

    /// <summary>Stops the scrolling content. Not called for a press on a control inside, which also stops the content.</summary>
    [Exposed]
    public virtual void OnPointerDown(PointerEvent pointer) => StopMovement();

    [Exposed]
    public virtual void OnBeginDrag(PointerEvent pointer)
    {
        if (dragging is not null || !IsActiveAndEnabled || Content.OrNull() is not { } content) return;
        if (!View.TryFindPoint(pointer.Position, out dragStart)) return;
        dragging = pointer;
        contentStart = content.AnchoredPosition;
        recentDrag = default;
        StopMovement();
    }

    [Exposed]
    public virtual void OnDrag(PointerEvent pointer)
    {
        // Further fingers on the same list are ignored.
        if (dragging != pointer || !View.TryFindPoint(pointer.Position, out var point)) return;
        SetContentPosition(LimitPosition(contentStart + (point - dragStart)));
    }

    [Exposed]
    public virtual void OnEndDrag(PointerEvent pointer)
    {
        if (dragging != pointer) return;
        // A short flick may begin and end within one frame.
        MeasureVelocity(Time.UnscaledDeltaTime);
        dragging = null;
    }

    [Exposed]
    public virtual void OnScroll(PointerEvent pointer)
    {
        if (!Content) return;
        var delta = new Vector2(-pointer.ScrollDelta.X, -pointer.ScrollDelta.Y);
        // Down leads to the elements on the right.
        if (Horizontal && !Vertical && delta.X == 0) delta = new Vector2(-delta.Y, 0);
        var start = isWheeling ? wheelTarget : Content!.AnchoredPosition;
        velocity = Vector2.Zero;
        wheelTarget = ClampToEnds(start + (delta * ScrollSensitivity * new Vector2(Horizontal ? 1 : 0, Vertical ? 1 : 0)));
        isWheeling = true;
    }

    // ---- Update per frame ------------------------------------------------------------------------------------

    protected internal override void OnLateFrame()
    {
        // The drag may have ended without an event, when the element that forwarded it was destroyed.
        if (dragging is { IsDragging: false } ended) UIEvents.Send(GameObject, EventKind.EndDrag, ended);
        float time = Time.UnscaledDeltaTime;
        if (time <= 0 || !TryGetBounds(out var view, out var content)) return;
        var position = Content!.AnchoredPosition;
        if (dragging is not null)
        {
            MeasureVelocity(time);
        }
        else if (isWheeling)
        {
            ScrollToWheelTarget(position, time);
        }
        else
        {
            ApplyInertia(position, GetExcess(view, content), time);
        }

        // A list may have created items for a position beyond its end, before the content sprang back to where it was.
        bool hasMoved = Content.AnchoredPosition != lastPosition || Content.AnchoredPosition != position || view.Size != lastSize;
        (lastPosition, lastSize) = (Content.AnchoredPosition, view.Size);
        if (hasMoved) TellMoved();
        ShowBars(view, content);
    }

    /// <summary>Sets the content's <see cref="RectTransform.AnchoredPosition"/> along the axes that can be scrolled.</summary>
    protected virtual void SetContentPosition(Vector2 position)
    {
        if (Content.OrNull() is not { } content) return;
        if (!Horizontal) position.X = content.AnchoredPosition.X;
        if (!Vertical) position.Y = content.AnchoredPosition.Y;
        content.AnchoredPosition = position;
    }

    /// <summary>Moves the content after items before the visible part were added or removed. A drag or inertia continues unaffected.</summary>
    protected void ShiftContent(Vector2 offset)
    {
        Content!.AnchoredPosition += offset;
        contentStart += offset;
        lastPosition += offset;
        wheelTarget += offset;
    }

    protected internal override void OnEnable()
    {
        if (HorizontalBar.OrNull() is { } horizontal) horizontal.ValueChanged = value => NormalizedPosition = NormalizedPosition with { X = value };
        if (VerticalBar.OrNull() is { } vertical) vertical.ValueChanged = value => NormalizedPosition = NormalizedPosition with { Y = value };
    }

    protected internal override void OnDisable()
    {
        if (dragging is { } held) OnEndDrag(held);
        StopMovement();
    }

    /// <summary>Updates the velocity of dragged content. The result doesn't depend on the frame rate.</summary>
    private void MeasureVelocity(float time)
    {
        if (!Inertia || time <= 0 || Content.OrNull() is not { } content) return;
        float kept = MathF.Exp(-time / VelocityMemory);
        recentDrag = ((recentDrag.Distance * kept) + content.AnchoredPosition - lastPosition, (recentDrag.Time * kept) + time);
        velocity = recentDrag.Distance / recentDrag.Time;
    }

    private void ScrollToWheelTarget(Vector2 position, float time)
    {
        var next = Vector2.Lerp(position, wheelTarget, 1 - MathF.Exp(-time * 18));
        isWheeling = Vector2.DistanceSquared(next, wheelTarget) > 0.25f;
        SetContentPosition(isWheeling ? next : wheelTarget);
    }

    private void ApplyInertia(Vector2 position, Vector2 excess, float time)
    {
        if (velocity == Vector2.Zero && excess == Vector2.Zero) return;
        for (int axis = 0; axis < 2; axis++)
        {
            if (MovementType == MovementType.Elastic && excess[axis] != 0)
            {
                float speed = velocity[axis];
                position[axis] = Mathx.SmoothDamp(position[axis], position[axis] + excess[axis], ref speed, Elasticity, time);
                velocity[axis] = MathF.Abs(speed) < 1 ? 0 : speed;
            }
            else
            {
                velocity[axis] = Inertia ? velocity[axis] * MathF.Pow(DecelerationRate, time) : 0;
                if (MathF.Abs(velocity[axis]) < 1) velocity[axis] = 0;
                position[axis] += velocity[axis] * time;
            }
        }

        SetContentPosition(MovementType == MovementType.Clamped ? LimitPosition(position) : position);
    }

    /// <summary>Corrects a position of the content: clamped mode allows no gap at its ends, elastic mode a reduced one.</summary>
    private Vector2 LimitPosition(Vector2 position)
    {
        if (MovementType == MovementType.Unrestricted || !TryGetBounds(out var view, out var content)) return position;
        var excess = GetExcess(view, Move(content, position - Content!.AnchoredPosition));
        position += excess;
        if (MovementType == MovementType.Elastic) position -= new Vector2(GetOvershoot(excess.X, view.Width), GetOvershoot(excess.Y, view.Height));
        return position;
    }

    private void ShowBars(Rect view, Rect content)
    {
        var at = NormalizedPosition;
        if (HorizontalBar.OrNull() is { } horizontal) Show(horizontal, at.X, view.Width / content.Width);
        if (VerticalBar.OrNull() is { } vertical) Show(vertical, at.Y, view.Height / content.Height);

        static void Show(ScrollBar bar, float value, float size)
        {
            if (bar.GameObject.ActiveSelf != size < 0.999f) bar.GameObject.SetActive(size < 0.999f);
            bar.Set(value, size);
        }
    }

    /// <summary>Returns the visible rectangle and that of the content, both in the view's space. False without content.</summary>
    private bool TryGetBounds(out Rect view, out Rect content)
    {
        (view, content) = (View.Rect, default);
        if (Content.OrNull() is not { } rect) return false;
        content = rect.RectIn(View);
        return true;
    }

    /// <summary>Returns how far the content must move so that it leaves no gap at the edges of the view. Content smaller than the view is aligned
    /// to the upper left.</summary>
    private Vector2 GetExcess(Rect view, Rect content)
    {
        var excess = Vector2.Zero;
        if (Horizontal)
        {
            if (content.X > view.X || content.Width <= view.Width) excess.X = view.X - content.X;
            else if (content.XMax < view.XMax) excess.X = view.XMax - content.XMax;
        }

        if (Vertical)
        {
            if (content.YMax < view.YMax || content.Height <= view.Height) excess.Y = view.YMax - content.YMax;
            else if (content.Y > view.Y) excess.Y = view.Y - content.Y;
        }

        return MathF.Abs(excess.X) < 0.01f && MathF.Abs(excess.Y) < 0.01f ? Vector2.Zero : excess;
    }

    private static Rect Move(Rect rect, Vector2 offset) => rect with { X = rect.X + offset.X, Y = rect.Y + offset.Y };

    private static float GetOvershoot(float excess, float room) =>
        (1 - (1 / ((MathF.Abs(excess) * 0.55f / MathF.Max(1, room)) + 1))) * room * MathF.Sign(excess);
}
