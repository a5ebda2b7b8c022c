using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;

namespace KX.Utility;

/// <summary>
/// Keeps a virtualized list within its scroll limits. They are calculated from the visible entries, as the content has no fixed length.
/// Attached to the object of the scroll view.
/// </summary>
/// <remarks>
/// Runs after the view has moved and the list has created its entries: before that, a fast drag would seem to leave the list.
/// </remarks>
[Exposed, FrameOrder(1)]
public sealed class ScrollRestrictor : Behaviour, IBeginDragHandler, IDragHandler, IEndDragHandler
{
    /// <summary>The squared length up to which movements are ignored, in interface units.</summary>
    private const float EPS = 0.001f;

    /// <summary>
    /// The maximum number of steps in which <see cref="RestrictScrollQuickly"/> moves a list back into its limits. One may not be enough, since it
    /// can make the list show more entries.
    /// </summary>
    private const int MaxSteps = 16;

    [Exposed] public MoveMentType movementType = MoveMentType.Clamped;

    /// <summary>The approximate time in seconds in which content springs back after it was dragged beyond its end.</summary>
    [Exposed] public float elasticity = 0.1f;

    /// <summary>The fraction of a drag that content follows just beyond its end. Farther beyond, it follows less.</summary>
    [Exposed] public float ElasticDamp = 0.5f;

    /// <summary>The side of the view to which the entries are aligned when they don't fill it.</summary>
    [Exposed] public StartCorner startCorner;

    private ScrollView? scroll;
    private Vector2 velocity;
    private bool isDragging;
    private bool hasDragMoved;

    /// <summary>The behaviour at the ends of the list.</summary>
    [Exposed]
    public enum MoveMentType
    {
        Unrestricted = 0,
        Elastic = 1,
        Clamped = 2,
    }

    [Exposed]
    public enum StartCorner
    {
        Top = 0,
        Bottom = 1,
        Left = 2,
        Right = 3,
    }

    // ---- Scrolling to the ends of the visible entries --------------------------------------------------------

    [Exposed] public void SetTop() => Align(static (shown, view) => new Vector2(0, MathF.Min(0, view.YMax - shown.YMax)));

    [Exposed] public void SetBottom() => Align(static (shown, view) => new Vector2(0, MathF.Max(0, view.Y - shown.Y)));

    [Exposed] public void SetLeft() => Align(static (shown, view) => new Vector2(MathF.Max(0, view.X - shown.X), 0));

    [Exposed] public void SetRight() => Align(static (shown, view) => new Vector2(MathF.Min(0, view.XMax - shown.XMax), 0));

    /// <summary>Moves a list that was scrolled beyond its ends back into its limits, without an animation.</summary>
    [Exposed]
    public void RestrictScrollQuickly()
    {
        if (!scroll || movementType == MoveMentType.Unrestricted) return;
        for (int i = 0; i < MaxSteps && TryMove(FindExcess()); i++)
        {
        }
    }

    // ---- Update ----------------------------------------------------------------------------------------------

    public void OnBeginDrag(PointerEvent pointer) => isDragging = true;

    public void OnDrag(PointerEvent pointer) => hasDragMoved = true;

    public void OnEndDrag(PointerEvent pointer)
    {
        isDragging = hasDragMoved = false;
        // Otherwise the velocity of the drag would move the content farther beyond its end.
        if (FindExcess() != Vector2.Zero) scroll!.StopMovement();
    }

    protected override void OnAdded()
    {
        scroll = this.FindScrollView();
        if (scroll) scroll!.MovementType = MovementType.Unrestricted;
    }

    protected override void OnDisable() => isDragging = hasDragMoved = false;

    protected override void OnLateFrame()
    {
        if (!scroll || movementType == MoveMentType.Unrestricted || (isDragging && !hasDragMoved)) return;
        var excess = FindExcess();
        if (excess.LengthSquared() <= EPS)
        {
            velocity = Vector2.Zero;
        }
        else if (movementType == MoveMentType.Clamped)
        {
            if (!isDragging) scroll!.StopMovement();
            RestrictScrollQuickly();
        }
        else
        {
            TryMove(isDragging ? excess - GetElasticOffset(excess) : GetReturnStep(excess));
        }

        hasDragMoved = false;
    }

    /// <summary>Returns how far dragged content stays beyond its end.</summary>
    /// <param name="excess">How far the content would be beyond its end if it followed the drag.</param>
    private Vector2 GetElasticOffset(Vector2 excess)
    {
        var room = scroll!.View.Rect.Size;
        return new Vector2(Along(0), Along(1));
        float Along(int axis) => MathF.Sign(excess[axis]) * (1 - (1 / ((MathF.Abs(excess[axis]) * ElasticDamp / room[axis]) + 1))) * room[axis];
    }

    /// <summary>
    /// Returns how far an overscrolled list springs back in this frame. Begins with the scroll view's velocity, and sets that to 0.
    /// </summary>
    private Vector2 GetReturnStep(Vector2 excess)
    {
        var (offset, left) = (Vector2.Zero, scroll!.Velocity);
        for (int axis = 0; axis < 2; axis++)
        {
            if (excess[axis] == 0) continue;
            float speed = left[axis] != 0 ? left[axis] : velocity[axis];
            offset[axis] = Mathx.SmoothDamp(0, excess[axis], ref speed, elasticity, Time.UnscaledDeltaTime);
            (velocity[axis], left[axis]) = (speed, 0);
        }

        scroll.StopMovement();
        scroll.Velocity = left;
        return offset;
    }

    // ----------------------------------------------------------------------------------------------------------

    private void Align(Func<Rect, Rect, Vector2> find)
    {
        if (!scroll) return;
        scroll!.StopMovement();
        if (scroll.Content.OrNull() is { } content && FindVisibleBounds(content) is { } shown) TryMove(find(shown, scroll.View.RectIn(content)));
    }

    private bool TryMove(Vector2 offset)
    {
        offset *= new Vector2(scroll!.Horizontal ? 1 : 0, scroll.Vertical ? 1 : 0);
        if (offset.LengthSquared() <= EPS) return false;
        scroll.Content!.AnchoredPosition += offset;
        scroll.TellMoved();
        return true;
    }

    /// <summary>Returns the movement that would bring a list back within its limits; 0 on an axis on which it is within them.</summary>
    private Vector2 FindExcess()
    {
        if (!scroll || scroll!.Content.OrNull() is not { } content) return Vector2.Zero;
        var (shown, view) = (FindVisibleBounds(content) ?? content.Rect, scroll.View.RectIn(content));
        return new Vector2(
            scroll.Horizontal ? Along(view.X - shown.X, view.XMax - shown.XMax, startCorner == StartCorner.Left) : 0,
            scroll.Vertical ? Along(view.Y - shown.Y, view.YMax - shown.YMax, startCorner != StartCorner.Top) : 0);

        // Returns the movement on one axis that brings the list back within its limits. "toLow" would align the lower edges of list and view,
        // "toHigh" the upper ones. A list that fits into the view is aligned at its lower edge if "staysLow" is set, otherwise at its upper one.
        static float Along(float toLow, float toHigh, bool staysLow) =>
            toLow <= toHigh ? (staysLow ? toLow : toHigh) : toLow < 0 ? toLow : MathF.Max(0, toHigh);
    }

    private static Rect? FindVisibleBounds(RectTransform content)
    {
        Rect? shown = null;
        for (int i = 0; i < content.ChildCount; i++)
        {
            if (content.GetChild(i) is not RectTransform { GameObject.ActiveSelf: true } child || child.LocalScale != Vector3.One) continue;
            var rect = child.RectIn(content);
            shown = shown is { } other ? Rect.FromMinMax(Vector2.Min(other.Min, rect.Min), Vector2.Max(other.Max, rect.Max)) : rect;
        }

        return shown;
    }
}
