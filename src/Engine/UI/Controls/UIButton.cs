using Engine.UI.Events;
using Engine.UI.Theming;
using Engine.UI.Tweens;

namespace Engine.UI.Controls;

/// <summary>A button, with callbacks for click, press, release and long press.</summary>
[Exposed]
public class UIButton : Selectable, IPointerClickHandler, ISubmitHandler
{
    private const float LongPressTime = 1;

    private static readonly List<BaseTween> tweens = [];

    private DelayedCall? longPress;
    private bool isHeld;

    [Exposed] public Action? actionClick { get; set; }

    [Exposed] public Action? actionPress { get; set; }

    /// <summary>Called when a press ends: the pointer is released anywhere, a surrounding list is dragged, or the component is disabled.</summary>
    [Exposed] public Action? actionRelease { get; set; }

    /// <summary>Called once when the button has been pressed for a second. The release still counts as a click.</summary>
    [Exposed] public Action? actionLongPress { get; set; }

    /// <summary>The pointer that last pressed or released the button. Its position is updated as it moves.</summary>
    [Exposed] public PointerEvent? eventData { get; private set; }

    /// <summary>Whether a press plays the tweens on the button and its children.</summary>
    [Exposed, Stored] public bool autoTween { get; set; }

    public override void ClearListeners()
    {
        base.ClearListeners();
        actionClick = actionPress = actionRelease = actionLongPress = null;
    }

    [Exposed]
    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (isHeld || !IsPressedBy(pointer)) return;
        isHeld = true;
        eventData = pointer;
        PlayTweens();
        longPress = After(LongPressTime, () => actionLongPress?.Invoke());
        actionPress?.Invoke();
    }

    [Exposed]
    public override void OnPointerUp(PointerEvent pointer)
    {
        bool isReleased = IsPressedBy(pointer);
        base.OnPointerUp(pointer);
        if (!isReleased) return;
        eventData = pointer;
        EndPress();
    }

    [Exposed]
    public virtual void OnPointerClick(PointerEvent pointer)
    {
        if (pointer.Button == Input.MouseButton.Left) Use();
    }

    [Exposed]
    public virtual void OnSubmit(UIEvent data) => Use();

    private protected virtual void Use()
    {
        if (!IsInteractable) return;
        ThemeSounds.Play(Sound);
        actionClick?.Invoke();
    }

    /// <summary>Stops the tweens that a press plays. All but ping-pong tweens also return to their start.</summary>
    [Exposed]
    public void PauseTween() => ForTweens(static tween => tween.PauseTween());

    private void PlayTweens() => ForTweens(static tween => tween.Play());

    private void ForTweens(Action<BaseTween> action)
    {
        if (!autoTween) return;
        tweens.Clear();
        GetComponentsInChildren(tweens, includeInactive: true);
        foreach (var tween in tweens)
            if (!tween.ignoreAutoTween) action(tween);
    }

    protected internal override void OnDisable()
    {
        base.OnDisable();
        EndPress();
    }

    private void EndPress()
    {
        longPress?.Cancel();
        if (!isHeld) return;
        isHeld = false;
        actionRelease?.Invoke();
    }
}
