using Engine.Maths;

namespace KX.DevTools;

/// <summary>A diagnostic value, which is read each time it is displayed.</summary>
/// <param name="Group">The heading under which it is listed.</param>
internal sealed record DiagnosticValue(string Group, string Label, Func<object?> Value)
{
    public string Text() => Value() switch
    {
        float number => InvariantNumbers.Text(number),
        double number => InvariantNumbers.Text((float)number),
        var value => $"{value}",
    };
}
