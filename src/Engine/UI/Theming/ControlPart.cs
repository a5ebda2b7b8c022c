using Engine.UI.Controls;
using Engine.UI.Tweens;

namespace Engine.UI.Theming;

/// <summary>Base class of components that style a part of a control, with transitions between its states.</summary>
[Exposed]
public abstract class ControlPart : Behaviour
{
    private Selectable? control;
    private Tweener? change;

    protected Theme Theme => Theme.Current;

    protected ControlState State => control.OrNull()?.State ?? ControlState.Normal;

    protected bool IsOn => control.OrNull()?.IsMarked ?? false;

    /// <summary>Prepares a transition: stores the current appearance as its start, and finds that of the new state as its end.</summary>
    protected abstract void Aim();

    /// <summary>Applies the appearance at a progress of the transition, 0 to 1.</summary>
    protected abstract void Show(float progress);

    protected internal override void OnEnable()
    {
        control = GetComponentInParent<Selectable>(includeInactive: true);
        if (control) control!.StateChanged += Follow;
        Dress();
    }

    /// <summary>Applies the appearance for the control's current state, without a transition.</summary>
    protected void Dress()
    {
        if (!IsActiveAndEnabled) return;
        change?.Stop();
        Aim();
        Show(1);
    }

    protected internal override void OnDisable()
    {
        if (control) control!.StateChanged -= Follow;
        change?.Stop();
    }

    private void Follow()
    {
        change?.Stop();
        Aim();
        change = Tweener.Start(this, Theme.AnswerTime, Show);
    }
}
