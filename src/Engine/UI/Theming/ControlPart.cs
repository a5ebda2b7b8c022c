using Engine.UI.Controls;
using Engine.UI.Tweens;

namespace Engine.UI.Theming;

/// <summary>The base of what dresses a part of a control and follows its state, softly.</summary>
[Exposed]
public abstract class ControlPart : Behaviour
{
    private Selectable? control;
    private Tweener? change;

    protected Theme Theme => Theme.Current;

    protected ControlState State => control.OrNull()?.State ?? ControlState.Normal;

    protected bool IsOn => control.OrNull()?.IsMarked ?? false;

    /// <summary>Remembers what is shown now, and finds what is to be shown.</summary>
    protected abstract void Aim();

    /// <summary>Shows what lies between the two, 0 to 1.</summary>
    protected abstract void Show(float share);

    protected internal override void OnEnable()
    {
        control = GetComponentInParent<Selectable>(includeInactive: true);
        if (control) control!.StateChanged += Follow;
        Dress();
    }

    /// <summary>Shows the present state at once.</summary>
    protected void Dress()
    {
        if (!IsActiveAndEnabled) return;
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
