using System.Globalization;

namespace Engine.Animation;

/// <summary>A compiled <see cref="AnimatorController"/>: names are resolved to indices, so that playback needs no look-ups.</summary>
internal sealed class StateMachine
{
    private readonly AnimatorController controller;
    private readonly Dictionary<int, int> places = [];
    private readonly HashSet<int> missing = [];

    public StateMachine(AnimatorController controller)
    {
        this.controller = controller;
        for (int i = 0; i < controller.Parameters.Count; i++)
            if (!places.TryAdd(controller.Parameters[i].Hash, i)) Report($"there are two parameters called {controller.Parameters[i].Name}.");
        Layers = [.. controller.Layers.Select(CreateLayer)];
    }

    public IReadOnlyList<AnimatorParameter> Parameters => controller.Parameters;

    public ChannelSet Channels { get; } = new();

    public StateMachineLayer[] Layers { get; }

    /// <summary>Returns the index of a parameter by the hash of its name, or -1.</summary>
    public int IndexOf(int hash) => places.GetValueOrDefault(hash, -1);

    /// <summary>Logs a warning that code sets a parameter which the controller doesn't have, once for each.</summary>
    public void ReportMissing(int hash)
    {
        if (missing.Add(hash)) Log.Warning($"{controller.Name} has no parameter with the hash {hash}.");
    }

    private StateMachineLayer CreateLayer(AnimatorLayer layer)
    {
        var states = layer.States.ConvertAll(state => CreateState(state, layer));
        foreach (var (plan, state) in states.Zip(layer.States)) plan.Next = CreateTransitions(state.Next, layer);
        return new StateMachineLayer(layer.Name, layer.Weight, layer.Adds, layer.Parts, [.. states], CreateTransitions(layer.Always, layer));
    }

    private StateMachineState CreateState(AnimatorState state, AnimatorLayer layer)
    {
        var clips = state.Blend.Where(static part => part.Clip).Select(part => new BoundClip(part.Clip!, Channels.Add(part.Clip!), part.At)).ToList();
        if (state.Clip) clips.Add(new BoundClip(state.Clip!, Channels.Add(state.Clip!), default));
        int[] by = [.. state.By.Select(name => FindParameter(name, $"{layer.Name}: {state.Name}"))];
        return new StateMachineState(state.Name, [.. clips], by.Length > 0 ? by[0] : -1, by.Length > 1 ? by[1] : -1, state.Speed,
            state.SpeedBy.Length > 0 ? FindParameter(state.SpeedBy, $"{layer.Name}: {state.Name}") : -1, [.. state.Behaviours.Where(static behaviour => behaviour)]);
    }

    private StateMachineTransition[] CreateTransitions(List<AnimatorTransition> transitions, AnimatorLayer layer)
    {
        var plans = new List<StateMachineTransition>();
        foreach (var transition in transitions)
        {
            int target = layer.States.FindIndex(state => state.Name == transition.To);
            if (target < 0) Report($"{layer.Name} has a transition to the state {transition.To}, which doesn't exist.");
            else plans.Add(new StateMachineTransition(target, [.. transition.When.Select(condition => ReadCondition(condition, layer))], transition.After, transition.Over));
        }

        return [.. plans];
    }

    /// <summary>
    /// Parses a condition: "moving", "!moving", "speed > 2", "speed &lt; 2" or "kind = 3". An unknown parameter or an invalid number is logged
    /// as an error and counts as 0.
    /// </summary>
    private Condition ReadCondition(string text, AnimatorLayer layer)
    {
        int sign = text.AsSpan().IndexOfAny('>', '<', '=');
        if (sign < 0)
        {
            bool negated = text.StartsWith('!');
            return new Condition(FindParameter(text[(negated ? 1 : 0)..].Trim(), layer.Name), negated ? '=' : '!', 0);
        }

        if (!float.TryParse(text.AsSpan(sign + 1), NumberStyles.Float, CultureInfo.InvariantCulture, out float value)) Report($"{layer.Name}: \"{text}\" doesn't compare with a number.");
        return new Condition(FindParameter(text[..sign].Trim(), layer.Name), text[sign], value);
    }

    private int FindParameter(string name, string user)
    {
        int place = IndexOf(Animator.HashOf(name));
        if (place < 0) Report($"{user} uses the parameter {name}, which doesn't exist.");
        return place;
    }

    private void Report(string error) => Log.Error($"{controller.Name}: {error}");
}

internal sealed record StateMachineLayer(string Name, float Weight, bool Adds, List<string> Parts, StateMachineState[] States, StateMachineTransition[] Always)
{
    public int MaxClips { get; } = States.Select(static state => state.Clips.Length).DefaultIfEmpty().Max();
}

/// <summary>A compiled state, with its clips and its transitions.</summary>
/// <param name="X">The index of the first parameter of the blend tree, or -1; <paramref name="Y"/> is the second.</param>
/// <param name="SpeedBy">The index of the parameter that is multiplied with the speed, or -1.</param>
internal sealed record StateMachineState(string Name, BoundClip[] Clips, int X, int Y, float Speed, int SpeedBy, StateBehaviour[] Behaviours)
{
    public int Hash { get; } = Animator.HashOf(Name);

    public StateMachineTransition[] Next { get; set; } = [];
}

/// <summary>A clip of a state, with its position in the blend tree.</summary>
/// <param name="ChannelIndices">The indices of the clip's channels in the figure's pose.</param>
internal sealed record BoundClip(AnimationClip Clip, int[] ChannelIndices, Vector2 At);

internal sealed record StateMachineTransition(int Target, Condition[] When, float? After, float Over);

/// <summary>A condition of a transition: compares a parameter with a value.</summary>
/// <param name="Test">The comparison: '>', '&lt;', '=', or '!' for unequal.</param>
internal readonly record struct Condition(int Parameter, char Test, float Value)
{
    public bool Holds(float[] parameters)
    {
        float present = Parameter < 0 ? 0 : parameters[Parameter];
        return Test switch { '>' => present > Value, '<' => present < Value, '=' => present == Value, _ => present != Value };
    }
}
