using Engine.Maths;

namespace KX.DevTools;

/// <summary>One thing that can be told, as it is now.</summary>
/// <param name="Group">The heading under which it stands.</param>
internal sealed record DiagnosticValue(string Group, string Label, Func<object?> Value)
{
    public string Text() => Value() switch
    {
        float number => InvariantNumbers.Text(number),
        double number => InvariantNumbers.Text((float)number),
        var value => $"{value}",
    };
}
