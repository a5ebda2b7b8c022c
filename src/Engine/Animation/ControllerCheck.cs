using System.Globalization;

namespace Engine.Animation;

/// <summary>Finds names in an animator controller that refer to nothing: the targets of transitions, and parameters.</summary>
internal static class ControllerCheck
{
    /// <summary>Returns a message for each error, which begins with the layer and the state.</summary>
    public static IEnumerable<string> FindErrors(AnimatorController controller)
    {
        var parameters = controller.Parameters.Select(static parameter => parameter.Name).ToList();
        foreach (string name in parameters.GroupBy(static name => name).Where(static group => group.Count() > 1).Select(static group => group.Key))
            yield return $"there are two parameters called {name}.";

        foreach (var layer in controller.Layers)
        {
            var transitions = layer.States.SelectMany(state => state.Next.Select(transition => (Place: $"{layer.Name}: {state.Name}", Transition: transition)))
                .Concat(layer.Always.Select(transition => (Place: layer.Name, Transition: transition))).ToList();
            foreach (var (place, transition) in transitions)
                if (!layer.States.Exists(state => state.Name == transition.To)) yield return $"{place}: there is a transition to the state {transition.To}, which doesn't exist.";

            var conditions = transitions.SelectMany(static one => one.Transition.When.Select(text => (one.Place, Text: text, Condition: ConditionText.Parse(text)))).ToList();
            foreach (var (place, text, condition) in conditions)
                if (!condition.IsValid) yield return $"{place}: \"{text}\" doesn't compare with a number.";

            var uses = conditions.Select(static one => (one.Place, Name: one.Condition.Parameter))
                .Concat(layer.States.SelectMany(state => state.By.Append(state.SpeedBy).Where(static name => name.Length > 0).Select(name => (Place: $"{layer.Name}: {state.Name}", Name: name))));
            foreach (var (place, name) in uses)
                if (!parameters.Contains(name)) yield return $"{place}: the parameter {name} doesn't exist.";
        }
    }
}

/// <summary>The text of a transition's condition, split into its parts: "moving", "!moving", "speed > 2", "speed &lt; 2" or "kind = 3".</summary>
/// <param name="Test">The comparison, as in <see cref="Condition"/>.</param>
/// <param name="IsValid">Whether the parameter is compared with a number. Otherwise the value is 0.</param>
internal readonly record struct ConditionText(string Parameter, char Test, float Value, bool IsValid)
{
    public static ConditionText Parse(string text)
    {
        int sign = text.AsSpan().IndexOfAny('>', '<', '=');
        if (sign < 0)
        {
            bool negated = text.StartsWith('!');
            return new ConditionText(text[(negated ? 1 : 0)..].Trim(), negated ? '=' : '!', 0, true);
        }

        bool isValid = float.TryParse(text.AsSpan(sign + 1), NumberStyles.Float, CultureInfo.InvariantCulture, out float value);
        return new ConditionText(text[..sign].Trim(), text[sign], value, isValid);
    }
}
