using Engine.Input;
using Engine.UI.Controls;
using Engine.UI.Events;

namespace KX.Utility;

/// <summary>A text field that rejects emoji, and reports when it gets and loses the focus.</summary>
[Exposed]
public class UIInputField : InputField
{
    /// <summary>The width of the screen for which the interface is designed, in units of the interface.</summary>
    private const float ReferenceWidth = 1334;

    [Exposed] public Action? actionSelect { get; set; }

    [Exposed] public Action? actionDeselect { get; set; }

    /// <summary>The height of the on-screen keyboard, in units of the interface; 0 on a desktop, which has none.</summary>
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

    /// <summary>Rejects dingbats, and characters that consist of two UTF-16 units: most emoji.</summary>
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
