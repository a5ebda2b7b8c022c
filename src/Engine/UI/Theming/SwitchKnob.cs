/*
 * Slides a switch's knob across its parent over the theme's AnswerTime when the Toggle above it
 * changes state. On enabling, the knob goes straight to the end that matches the toggle.
 */
using Engine.UI.Controls;
using Engine.UI.Tweens;

namespace Engine.UI.Theming;

/// <summary>Animates the knob of a switch.</summary>
internal sealed class SwitchKnob : Behaviour
{
    private const float Margin = 12;

    private Toggle? toggle;
    private Tweener? slide;
    private float place;

    protected internal override void OnEnable()
    {
        toggle = GetComponentInParent<Toggle>();
        if (!toggle) return;
        toggle!.StateChanged += Follow;
        Show(toggle.IsOn ? 1 : 0);
    }

    protected internal override void OnDisable()
    {
        slide?.Stop();
        if (toggle) toggle!.StateChanged -= Follow;
    }

    private void Follow()
    {
        // Starting from the present place lets a toggle in mid-slide reverse without a jump.
        float from = place, to = toggle!.IsOn ? 1 : 0;
        slide?.Stop();
        if (from != to) slide = Tweener.Start(this, Theme.Current.AnswerTime, progress => Show(Mathx.Lerp(from, to, progress)));
    }

    private void Show(float progress)
    {
        place = progress;
        var rect = (RectTransform)Transform;
        rect.AnchorMin = rect.AnchorMax = new Vector2(progress, 0.5f);
        // The offset runs from 12 to -12, which keeps the knob inside both edges.
        rect.AnchoredPosition = new Vector2(Mathx.Lerp(Margin, -Margin, progress), 0);
    }
}
