using Engine.UI.Controls;

namespace KX.Utility;

/// <summary>A field for a number of things, from 1 to what there is.</summary>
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

    /// <summary>Takes digits, but none that leads with zero. One that makes the number too large makes it the largest.</summary>
    private char Accept(string text, int index, char addedChar)
    {
        if (!char.IsAsciiDigit(addedChar) || (addedChar == '0' && index == 0)) return '\0';
        if (long.TryParse(text.Insert(index, $"{addedChar}"), out long number) && number <= maxValue) return addedChar;
        Text = $"{maxValue}";
        return '\0';
    }
}
