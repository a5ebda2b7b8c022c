using Engine.UI.Events;
using Engine.UI.Theming;

namespace Engine.UI.Controls;

/// <summary>The base of all controls: knows whether it is hovered, pressed, focused or switched off, and its neighbours.</summary>
[Exposed]
public abstract class Selectable : RectBehaviour,
    IPointerEnterHandler, IPointerExitHandler, IPointerDownHandler, IPointerUpHandler, ISelectHandler, IDeselectHandler, IMoveHandler
{
    private static readonly List<Selectable> all = [];

    private bool interactable = true;
    private int hovering;
    private int? pressedBy;
    private bool isSelected;

    /// <summary>The control's state, or that of its groups, has changed.</summary>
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

    /// <summary>Whether the keyboard comes to the control. What lies over the world while one plays leaves it to the hero.</summary>
    [Exposed, Stored] public bool TakesKeys { get; set; } = true;

    /// <summary>What is heard when it is used.</summary>
    [Exposed, Stored] public SoundRole Sound { get; set; } = SoundRole.Press;

    [Exposed] public ControlState State { get; private set; }

    /// <summary>Whether the control reacts: it and all groups above it have to be willing.</summary>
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

    /// <summary>Whether it shows itself as switched on or chosen.</summary>
    [Exposed] public virtual bool IsMarked => false;

    /// <summary>Whether it can be reached by keys.</summary>
    protected virtual bool IsReachable => TakesKeys && IsInteractable;

    protected virtual bool TakesKeysByClick => TakesKeys;

    /// <summary>Lets go of everybody who listens. A script that holds the control could never be freed otherwise, nor could the control.</summary>
    [Exposed]
    public virtual void ClearListeners()
    {
        // What shows its state goes on following it until it is switched off.
    }

    // ---- What happens to it ----------------------------------------------------------------------------------

    [Exposed]
    public virtual void OnPointerEnter(PointerEvent pointer)
    {
        hovering++;
        UpdateState();
    }

    [Exposed]
    public virtual void OnPointerExit(PointerEvent pointer)
    {
        // A control that was switched off meanwhile has forgotten the pointer.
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

    /// <summary>Hands the selection on to the neighbour in that direction.</summary>
    [Exposed]
    public virtual void OnMove(MoveEvent move)
    {
        if (FindNeighbour(move.Direction) is { } next) EventSystem.Current.OrNull()?.Select(next.GameObject);
    }

    // ----------------------------------------------------------------------------------------------------------

    /// <summary>Called whenever the state becomes another one.</summary>
    protected virtual void OnStateChanged()
    {
    }

    /// <summary>Whether a pointer holds the control. Others that press it meanwhile have no effect.</summary>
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

    /// <summary>Tells whoever shows the control that it looks different now.</summary>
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
        if (isSelected) EventSystem.Current.OrNull()?.Select(null);
        isSelected = false;
        UpdateState();
    }

    /// <summary>Groups above have changed their mind: every control below looks again.</summary>
    internal static void UpdateBelow(Transform top)
    {
        for (int i = 0; i < all.Count; i++)
            if (all[i].Transform.IsChildOf(top)) all[i].UpdateState();
    }

    // ---- Ways by keys ----------------------------------------------------------------------------------------

    /// <summary>Selects the next control in reading order, or the first.</summary>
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

    /// <summary>The nearest control in a direction; one straight ahead counts as nearer than one aside.</summary>
    protected Selectable? FindNeighbour(Vector2 direction)
    {
        Selectable? best = null;
        float bestCost = float.MaxValue;
        var from = Center;
        foreach (var control in all)
        {
            if (control == this || !control.IsReachable) continue;
            var way = control.Center - from;
            float ahead = Vector2.Dot(way, direction);
            if (ahead <= 1) continue;
            float aside = MathF.Abs((way.X * direction.Y) - (way.Y * direction.X));
            float cost = ahead + (aside * 2);
            if (cost >= bestCost || !control.IsOpenToPointer()) continue;
            (best, bestCost) = (control, cost);
        }

        return best;
    }

    /// <summary>On the screen.</summary>
    private Vector2 Center => RectTransform.FindScreenRect().Center;

    /// <summary>What a dialogue covers is out of the keyboard's reach too.</summary>
    private bool IsOpenToPointer()
    {
        var hits = new List<Graphic>();
        CanvasRegistry.FindHits(Center, hits);
        return hits.Count > 0 && hits[0].Transform.IsChildOf(Transform);
    }

    private static int CompareReading(Vector2 a, Vector2 b) => MathF.Abs(a.Y - b.Y) > 8 ? b.Y.CompareTo(a.Y) : a.X.CompareTo(b.X);
}
