using Engine.UI.Events;
using Engine.UI.Theming;

namespace Engine.UI.Controls;

/// <summary>Base class of controls: tracks the visual state and handles keyboard navigation.</summary>
[Exposed]
public abstract class Selectable : RectBehaviour,
    IPointerEnterHandler, IPointerExitHandler, IPointerDownHandler, IPointerUpHandler, ISelectHandler, IDeselectHandler, IMoveHandler
{
    private static readonly List<Selectable> all = [];

    private bool interactable = true;
    private int hovering;
    private int? pressedBy;
    private bool isSelected;

    /// <summary>Raised when <see cref="State"/> or <see cref="IsMarked"/> has changed.</summary>
    public event Action? StateChanged;

    [Exposed, Stored]
    public bool Interactable
    {
        get => interactable;
        set
        {
            if (interactable == value) return;
            interactable = value;
            if (!value && isSelected) EventSystem.Current.OrNull()?.Select(null);
            UpdateState();
        }
    }

    /// <summary>Whether the control can get the keyboard focus; an input field always gets it by a click. Set to false for controls shown during
    /// play, where the keys move the hero.</summary>
    [Exposed, Stored] public bool TakesKeys { get; set; } = true;

    /// <summary>The sound played when the control is activated by click or key.</summary>
    [Exposed, Stored] public SoundRole Sound { get; set; } = SoundRole.Press;

    [Exposed] public ControlState State { get; private set; }

    /// <summary>Whether the control is <see cref="Interactable"/> and no canvas group above disables it.</summary>
    [Exposed]
    public bool IsInteractable
    {
        get
        {
            if (!interactable) return false;
            for (var at = Transform; at is not null; at = at.Parent)
            {
                if (at.GetComponent<CanvasGroup>() is not { IsActiveAndEnabled: true } group) continue;
                if (!group.Interactable) return false;
                if (group.IgnoreParentGroups) return true;
            }

            return true;
        }
    }

    /// <summary>Whether the control is shown as on: a switch or tab that is on, or an open dropdown.</summary>
    [Exposed] public virtual bool IsMarked => false;

    /// <summary>Whether keyboard navigation can select the control, as long as nothing covers it.</summary>
    protected virtual bool IsReachable => TakesKeys && IsInteractable;

    protected virtual bool TakesKeysByClick => TakesKeys;

    /// <summary>Removes the event handlers, so that a control and a script that refer to each other can be freed. Keeps those of
    /// <see cref="StateChanged"/>.</summary>
    [Exposed]
    public virtual void ClearListeners()
    {
        // StateChanged keeps its handlers: they show the state, and unsubscribe when they are disabled.
    }

    // ---- Events ----------------------------------------------------------------------------------------------

    [Exposed]
    public virtual void OnPointerEnter(PointerEvent pointer)
    {
        hovering++;
        UpdateState();
    }

    [Exposed]
    public virtual void OnPointerExit(PointerEvent pointer)
    {
        // OnDisable resets the count, so an exit may follow without an enter.
        hovering = Math.Max(0, hovering - 1);
        UpdateState();
    }

    [Exposed]
    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (pointer.Button != Input.MouseButton.Left || !IsInteractable) return;
        if (pressedBy is { } other && other != pointer.PointerId)
        {
            pointer.MayClick = false;
            return;
        }

        if (TakesKeysByClick) EventSystem.Current.OrNull()?.Select(GameObject);
        pressedBy = pointer.PointerId;
        UpdateState();
    }

    [Exposed]
    public virtual void OnPointerUp(PointerEvent pointer)
    {
        if (!IsPressedBy(pointer)) return;
        pressedBy = null;
        UpdateState();
    }

    [Exposed]
    public virtual void OnSelect(UIEvent data)
    {
        isSelected = true;
        UpdateState();
    }

    [Exposed]
    public virtual void OnDeselect(UIEvent data)
    {
        isSelected = false;
        UpdateState();
    }

    /// <summary>Selects the nearest control in the given direction, if there is one.</summary>
    [Exposed]
    public virtual void OnMove(MoveEvent move)
    {
        if (FindNeighbour(move.Direction) is { } next) EventSystem.Current.OrNull()?.Select(next.GameObject);
    }

    // ----------------------------------------------------------------------------------------------------------

    /// <summary>Called when <see cref="State"/> or <see cref="IsMarked"/> has changed, before <see cref="StateChanged"/> is raised.</summary>
    protected virtual void OnStateChanged()
    {
    }

    /// <summary>Whether this pointer is the one that presses the control. A second pointer can't press it meanwhile.</summary>
    private protected bool IsPressedBy(PointerEvent pointer) => pressedBy == pointer.PointerId;

    protected internal void UpdateState()
    {
        var state = !IsInteractable ? ControlState.Disabled
            : pressedBy is not null ? ControlState.Pressed
            : isSelected && EventSystem.Current.OrNull()?.IsByKeys == true ? ControlState.Focused
            : hovering > 0 ? ControlState.Hover
            : ControlState.Normal;
        if (State == state) return;
        State = state;
        Refresh();
    }

    /// <summary>Calls <see cref="OnStateChanged"/> and raises <see cref="StateChanged"/>, so that the appearance is updated.</summary>
    protected void Refresh()
    {
        OnStateChanged();
        StateChanged?.Invoke();
    }

    protected internal override void OnEnable()
    {
        all.Add(this);
        UpdateState();
    }

    protected internal override void OnDisable()
    {
        all.Remove(this);
        hovering = 0;
        pressedBy = null;
        if (isSelected)
        {
            EventSystem.Current.OrNull()?.Select(null);
            // The event system sends no events to disabled controls.
            OnDeselect(new UIEvent());
        }

        UpdateState();
    }

    /// <summary>Updates the state of all controls below a canvas group whose settings have changed.</summary>
    internal static void UpdateBelow(Transform top)
    {
        for (int i = 0; i < all.Count; i++)
            if (all[i].Transform.IsChildOf(top)) all[i].UpdateState();
    }

    // ---- Keyboard navigation ---------------------------------------------------------------------------------

    /// <summary>Selects the next or previous control in reading order. After the last one, it continues with the first.</summary>
    internal static void SelectNext(EventSystem system, bool backwards)
    {
        var order = new List<Selectable>();
        foreach (var control in all)
            if (control.IsReachable && control.IsOpenToPointer()) order.Add(control);
        if (order.Count == 0) return;
        order.Sort(static (a, b) => CompareReading(a.Center, b.Center));

        int at = order.FindIndex(control => control.GameObject == system.Selected);
        int next = at < 0 ? (backwards ? order.Count - 1 : 0) : (at + (backwards ? order.Count - 1 : 1)) % order.Count;
        system.Select(order[next].GameObject);
    }

    /// <summary>Returns the nearest control in a direction, null if there is none. Sideways distance counts double.</summary>
    protected Selectable? FindNeighbour(Vector2 direction)
    {
        Selectable? best = null;
        float bestCost = float.MaxValue;
        var from = Center;
        foreach (var control in all)
        {
            if (control == this || !control.IsReachable) continue;
            var offset = control.Center - from;
            float ahead = Vector2.Dot(offset, direction);
            if (ahead <= 1) continue;
            float aside = MathF.Abs((offset.X * direction.Y) - (offset.Y * direction.X));
            float cost = ahead + (aside * 2);
            if (cost >= bestCost || !control.IsOpenToPointer()) continue;
            (best, bestCost) = (control, cost);
        }

        return best;
    }

    /// <summary>The centre of the control in screen pixels.</summary>
    private Vector2 Center => RectTransform.FindScreenRect().Center;

    /// <summary>Whether the pointer can hit the control at its centre. Otherwise the keyboard can't reach it either.</summary>
    private bool IsOpenToPointer()
    {
        var hits = new List<Graphic>();
        CanvasRegistry.FindHits(Center, hits);
        return hits.Count > 0 && hits[0].Transform.IsChildOf(Transform);
    }

    private static int CompareReading(Vector2 a, Vector2 b) => MathF.Abs(a.Y - b.Y) > 8 ? b.Y.CompareTo(a.Y) : a.X.CompareTo(b.X);
}
