using Engine.UI.Controls;

namespace KX.Utility;

/// <summary>An input field for a quantity of items, from 1 to the available amount.</summary>
[Exposed]
public sealed class UIItemSplitField : InputField
{
    /// <summary>The largest number that can be entered.</summary>
    [Exposed] public int maxValue = 20;

    private long Quantity => long.TryParse(Text, out long number) ? number : 0;

    [Exposed]
    public void Add()
    {
        if (Quantity < maxValue) Text = $"{Quantity + 1}";
    }

    [Exposed]
    public void Minus()
    {
        if (Quantity > 1) Text = $"{Quantity - 1}";
    }

    public override void ClearListeners()
    {
        base.ClearListeners();
        ValidateInput = Accept;
    }

    protected override void OnAdded()
    {
        base.OnAdded();
        ValidateInput = Accept;
    }

    /// <summary>Accepts digits, except a leading zero. When the number would exceed the maximum, it is set to the maximum.</summary>
    private char Accept(string text, int index, char addedChar)
    {
        if (!char.IsAsciiDigit(addedChar) || (addedChar == '0' && index == 0)) return '\0';
        if (long.TryParse(text.Insert(index, $"{addedChar}"), out long number) && number <= maxValue) return addedChar;
        Text = $"{maxValue}";
        return '\0';
    }
}
