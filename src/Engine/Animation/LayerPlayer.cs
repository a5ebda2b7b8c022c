namespace Engine.Animation;

/// <summary>Plays the states of one animation layer for one figure. A new state fades in over the previous ones, even if these still fade.</summary>
internal sealed class LayerPlayer
{
    private const int MaxPlaying = 4;
    private const int MaxChangesAtOnce = 4;

    private readonly Animator animator;
    private readonly StateMachineLayer plan;
    private readonly int number;
    private readonly bool[]? mask;

    /// <summary>The playing states, oldest first. The objects from the index <see cref="count"/> on are kept for reuse.</summary>
    private readonly PlayingState[] playing = new PlayingState[MaxPlaying];
    private int count;

    public LayerPlayer(Animator animator, StateMachineLayer plan, int number, AnimatedRig rig)
    {
        this.animator = animator;
        this.plan = plan;
        this.number = number;
        mask = plan.Parts.Count > 0 ? rig.ChannelsBelow(plan.Parts) : null;
        for (int i = 0; i < playing.Length; i++) playing[i] = new PlayingState(plan.MaxClips);
    }

    public string Name => plan.Name;

    public float Weight { get; set; }

    public StateInfo State => count > 0 && playing[count - 1] is var state ? new StateInfo(state.Plan.Name, number, state.Length, (float)state.Turns) : default;

    // ---- Transitions -----------------------------------------------------------------------------------------

    /// <summary>Resets the animation layer to its first state and its initial weight.</summary>
    public void Restart()
    {
        count = 0;
        Weight = number == 0 ? 1 : plan.Weight;
        if (plan.States.Length > 0) Enter(plan.States[0], 0, 0);
    }

    /// <summary>Switches to a state immediately, by the hash of its name. Returns false when the layer has no such state.</summary>
    /// <param name="turns">The normalized time at which the state starts.</param>
    public bool Play(int hash, float turns)
    {
        foreach (var state in plan.States)
        {
            if (state.Hash != hash) continue;
            Leave();
            Enter(state, turns, 0);
            return true;
        }

        return false;
    }

    private void TakeTransitions()
    {
        for (int changes = 0; changes < MaxChangesAtOnce && count > 0; changes++)
        {
            var current = playing[count - 1];
            if ((Find(plan.Always, current) ?? Find(current.Plan.Next, current)) is not { } transition) return;
            foreach (var condition in transition.When) animator.SpendTrigger(condition.Parameter);
            Leave();
            Enter(plan.States[transition.Target], 0, transition.Over);
        }
    }

    private StateMachineTransition? Find(StateMachineTransition[] transitions, PlayingState from)
    {
        foreach (var transition in transitions)
        {
            if (transition.After > from.Turns || (transitions == plan.Always && ReferenceEquals(plan.States[transition.Target], from.Plan))) continue;
            bool isOpen = transition.When.Length > 0 || transition.After is not null;
            foreach (var condition in transition.When) isOpen &= condition.Holds(animator.Values);
            if (isOpen) return transition;
        }

        return null;
    }

    private void Enter(StateMachineState state, float turns, float fade)
    {
        if (fade <= 0) RemoveOldest(count);
        else if (count == MaxPlaying) RemoveOldest(1);
        playing[count++].Start(state, turns, fade, animator.Values);
        PlayedContent.Add(plan.Owner, state.Name);
        UpdateWeights();
        foreach (var behaviour in state.Behaviours) animator.QueueCallback(behaviour, State, entered: true);
    }

    private void Leave()
    {
        if (count == 0) return;
        foreach (var behaviour in playing[count - 1].Plan.Behaviours) animator.QueueCallback(behaviour, State, entered: false);
    }

    // ---- Update ----------------------------------------------------------------------------------------------

    /// <summary>Starts due transitions, advances the time, and collects the current state's events. Thread-safe for different figures.</summary>
    /// <returns>The root motion of this frame, in the figure's local space.</returns>
    public Vector3 Advance(float seconds, List<ClipEvent> events)
    {
        TakeTransitions();
        for (int i = 0; i < count; i++) playing[i].Advance(seconds, animator.Values);
        UpdateWeights();
        var rootMotion = Vector3.Zero;
        for (int i = 0; i < count; i++) rootMotion += playing[i].GetRootMotion();
        if (count > 0 && Weight > 0) playing[count - 1].CollectEvents(events);
        return rootMotion;
    }

    /// <summary>Applies the layer's pose over that of the layers below. Thread-safe for different figures.</summary>
    public void AddTo(AnimatedRig rig)
    {
        if (Weight <= 0) return;
        var blend = rig.BeginBlend();
        for (int i = 0; i < count; i++) playing[i].AddTo(blend);
        if (plan.Adds) rig.Add(blend, Weight, mask);
        else rig.BlendTowards(blend, Weight, mask);
    }

    /// <summary>
    /// Computes the weights of the playing states. A state covers the older ones as it fades in; those it covers completely are removed.
    /// </summary>
    private void UpdateWeights()
    {
        float left = 1;
        for (int i = count - 1; i >= 0; i--)
        {
            float presence = i == 0 ? 1 : playing[i].FadeProgress;
            playing[i].Weight = left * presence;
            left *= 1 - presence;
            if (left > 0) continue;
            RemoveOldest(i);
            return;
        }
    }

    /// <summary>Removes a number of states, the oldest first, and keeps their objects for reuse.</summary>
    private void RemoveOldest(int toRemove)
    {
        for (; toRemove > 0; toRemove--, count--)
        {
            var spare = playing[0];
            playing.AsSpan(1).CopyTo(playing);
            playing[^1] = spare;
        }
    }
}
