using Engine.UI.Events;
using Engine.UI.Theming;
using Engine.UI.Tweens;

namespace Engine.UI.Controls;

/// <summary>Does something when it is clicked, and tells when it is pressed, let go or held.</summary>
[Exposed]
public class UIButton : Selectable, IPointerClickHandler, ISubmitHandler
{
    private const float LongPressTime = 1;

    private static readonly List<BaseTween> tweens = [];

    private DelayedCall? longPress;
    private bool isHeld;

    [Exposed] public Action? actionClick { get; set; }

    [Exposed] public Action? actionPress { get; set; }

    /// <summary>Runs wherever the pointer is when it is let go, and when the button is switched off while it is held.</summary>
    [Exposed] public Action? actionRelease { get; set; }

    /// <summary>Runs once when the button has been held for a second.</summary>
    [Exposed] public Action? actionLongPress { get; set; }

    /// <summary>What the pointer that presses the button is doing.</summary>
    [Exposed] public PointerEvent? eventData { get; private set; }

    /// <summary>Whether the button governs the tweens below it.</summary>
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
        LetGo();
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

    /// <summary>Pauses the tweens on the button and below it that leave themselves to it.</summary>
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
        LetGo();
    }

    private void LetGo()
    {
        longPress?.Cancel();
        if (!isHeld) return;
        isHeld = false;
        actionRelease?.Invoke();
    }
}
