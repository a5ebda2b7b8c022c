/*
 * Flips a stored on/off value on a left click or a submit event, both through Use, while the IsOn
 * setter refreshes the control and notifies the listener.
 */
using Engine.UI.Events;
using Engine.UI.Theming;

namespace Engine.UI.Controls;

/// <summary>A switch or checkbox.</summary>
[Exposed]
public class Toggle : Selectable, IPointerClickHandler, ISubmitHandler
{
    /// <summary>Called with the new value, also when code changes it.</summary>
    [Exposed] public Action<bool>? ValueChanged { get; set; }

    public override void ClearListeners()
    {
        base.ClearListeners();
        ValueChanged = null;
    }

    [Exposed, Stored]
    public bool IsOn
    {
        get;
        set
        {
            // An equal value stops here, so a ValueChanged handler that writes the same value back
            // doesn't recurse.
            if (field == value) return;
            field = value;
            Refresh();
            ValueChanged?.Invoke(value);
        }
    }

    public override bool IsMarked => IsOn;

    [Exposed]
    public virtual void OnPointerClick(PointerEvent pointer)
    {
        if (pointer.Button == Input.MouseButton.Left) Use();
    }

    [Exposed]
    public virtual void OnSubmit(UIEvent data) => Use();

    private void Use()
    {
        // Guards only user input: code that sets IsOn skips this check and the sound.
        if (!IsInteractable) return;
        ThemeSounds.Play(Sound);
        IsOn = !IsOn;
    }
}
