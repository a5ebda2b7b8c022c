using Engine.Input;
using Engine.UI.Controls;
using Engine.UI.Events;

namespace KX.Utility;

/// <summary>A field to write in that takes no pictographs, and tells when the player begins and ends.</summary>
[Exposed]
public class UIInputField : InputField
{
    /// <summary>The width that the interface is made for.</summary>
    private const float ReferenceWidth = 1334;

    [Exposed] public Action? actionSelect { get; set; }

    [Exposed] public Action? actionDeselect { get; set; }

    /// <summary>How much of the interface a keyboard on the screen covers, from below.</summary>
    [Exposed] public float keyBoardHeight => Sensors.KeyboardHeight * ReferenceWidth / Screen.Width;

    [Exposed]
    public override void OnSelect(UIEvent data)
    {
        base.OnSelect(data);
        actionSelect?.Invoke();
    }

    [Exposed]
    public override void OnDeselect(UIEvent data)
    {
        base.OnDeselect(data);
        actionDeselect?.Invoke();
    }

    /// <summary>Refuses dingbats, and all that takes two characters: most emoji.</summary>
    [Exposed]
    public char MyValidateInput(string text, int charIndex, char addedChar) =>
        char.IsSurrogate(addedChar) || addedChar is >= '\u2702' and <= '\u27B0' ? '\0' : addedChar;

    public override void ClearListeners()
    {
        base.ClearListeners();
        ValidateInput = MyValidateInput;
        actionSelect = actionDeselect = null;
    }

    protected override void OnAdded()
    {
        base.OnAdded();
        ValidateInput = MyValidateInput;
    }

    protected override void OnDestroy() => ClearListeners();
}
