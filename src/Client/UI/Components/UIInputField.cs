using Engine.Input;
using Engine.UI.Controls;
using Engine.UI.Events;

namespace KX.Utility;

/// <summary>A text field that rejects most emoji, and reports when it gets and loses the focus.</summary>
[Exposed]
public class UIInputField : InputField
{
    /// <summary>The width for which the interface is designed, in units of the interface.</summary>
    private const float ReferenceWidth = 1334;

    [Exposed] public Action? actionSelect { get; set; }

    [Exposed] public Action? actionDeselect { get; set; }

    /// <summary>The height of the on-screen keyboard, scaled to a screen of the width <see cref="ReferenceWidth"/>; 0 on a desktop.</summary>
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

    /// <summary>Returns the entered character, or 0 to reject it: dingbats, and characters of two UTF-16 units, which most emoji are.</summary>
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
