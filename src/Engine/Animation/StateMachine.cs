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
        foreach (string error in ControllerCheck.FindErrors(controller)) Log.Error($"{controller.Name}: {error}");
        for (int i = 0; i < controller.Parameters.Count; i++) places.TryAdd(controller.Parameters[i].Hash, i);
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
        var states = layer.States.ConvertAll(CreateState);
        foreach (var (plan, state) in states.Zip(layer.States)) plan.Next = CreateTransitions(state.Next, layer);
        return new StateMachineLayer(controller.Name, layer.Name, layer.Weight, layer.Adds, layer.Parts, [.. states], CreateTransitions(layer.Always, layer));
    }

    private StateMachineState CreateState(AnimatorState state)
    {
        var clips = state.Blend.Where(static part => part.Clip).Select(part => new BoundClip(part.Clip!, Channels.Add(part.Clip!), part.At)).ToList();
        if (state.Clip) clips.Add(new BoundClip(state.Clip!, Channels.Add(state.Clip!), default));
        int[] by = [.. state.By.Select(FindParameter)];
        return new StateMachineState(state.Name, [.. clips], by.Length > 0 ? by[0] : -1, by.Length > 1 ? by[1] : -1, state.Speed,
            state.SpeedBy.Length > 0 ? FindParameter(state.SpeedBy) : -1, [.. state.Behaviours.Where(static behaviour => behaviour)]);
    }

    /// <summary>Leaves out transitions to unknown states.</summary>
    private StateMachineTransition[] CreateTransitions(List<AnimatorTransition> transitions, AnimatorLayer layer) =>
    [
        .. from transition in transitions
           let target = layer.States.FindIndex(state => state.Name == transition.To)
           where target >= 0
           select new StateMachineTransition(target, [.. transition.When.Select(CreateCondition)], transition.After, transition.Over),
    ];

    /// <summary>Parses a condition. An unknown parameter or an invalid number counts as 0.</summary>
    private Condition CreateCondition(string text)
    {
        var (parameter, test, value, _) = ConditionText.Parse(text);
        return new Condition(FindParameter(parameter), test, value);
    }

    private int FindParameter(string name) => IndexOf(Animator.HashOf(name));
}

/// <param name="Owner">The name of the controller.</param>
internal sealed record StateMachineLayer(string Owner, string Name, float Weight, bool Adds, List<string> Parts, StateMachineState[] States, StateMachineTransition[] Always)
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
