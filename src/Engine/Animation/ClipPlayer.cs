namespace Engine.Animation;

/// <summary>Plays clips by name, one at a time: doors, shaking cameras, numbers that fly up.</summary>
[Exposed]
public sealed class ClipPlayer : PosePlayer
{
    private readonly List<ClipState> states = [];
    private readonly Queue<ClipState> queue = new();
    private ClipState? current;
    private bool isFresh;

    /// <summary>The clips it begins with, each called by its own name.</summary>
    [Stored]
    public AnimationClip?[] Clips
    {
        get => [.. states.Select(static state => state.Clip)];
        set
        {
            states.Clear();
            foreach (var clip in value)
                if (clip) AddClip(clip!, clip!.Name);
        }
    }

    /// <summary>What plays when no clip is named.</summary>
    [Exposed, Stored] public AnimationClip? DefaultClip { get; set; }

    [Exposed, Stored] public bool PlaysOnEnable { get; set; } = true;

    /// <summary>All clips in their order, with how each is to play.</summary>
    public IReadOnlyList<ClipState> States => states;

    [Exposed] public bool IsPlaying => current is not null;

    /// <summary>What plays now.</summary>
    [Exposed] public ClipState? Current => current;

    // ---- Clips -----------------------------------------------------------------------------------------------

    /// <summary>The clip of a name with its settings here, or null.</summary>
    [Exposed]
    public ClipState? GetState(string name) =>
        states.Find(state => state.Name == name) ?? (DefaultClip && DefaultClip!.Name == name ? AddClip(DefaultClip, name) : null);

    /// <summary>Makes a clip known by a name, in place of the one that had it.</summary>
    [Exposed]
    public ClipState AddClip(AnimationClip clip, string name)
    {
        RemoveClip(name);
        var state = new ClipState(name, clip);
        states.Add(state);
        return state;
    }

    [Exposed]
    public void RemoveClip(string name)
    {
        if (current?.Name == name) Stop();
        states.RemoveAll(state => state.Name == name);
    }

    // ---- Playing ---------------------------------------------------------------------------------------------

    /// <summary>Plays the default clip from its start.</summary>
    [Exposed] public bool Play() => DefaultClip && Play(DefaultClip!.Name);

    /// <summary>Plays a clip from its start, in place of what plays. False when there is none of that name.</summary>
    [Exposed]
    public bool Play(string name)
    {
        if (GetState(name) is not { } state) return false;
        queue.Clear();
        Begin(state);
        return true;
    }

    /// <summary>Plays a clip once what plays now is over.</summary>
    [Exposed]
    public bool Queue(string name)
    {
        if (GetState(name) is not { } state) return false;
        if (current is null) Begin(state);
        else queue.Enqueue(state);
        return true;
    }

    /// <summary>Leaves everything as it stands.</summary>
    [Exposed]
    public void Stop()
    {
        queue.Clear();
        current = null;
        Puppet = null;
    }

    /// <summary>Shows the present moment of the clip at once.</summary>
    [Exposed] public void Sample() => PoseNow();

    protected internal override void OnEnable()
    {
        base.OnEnable();
        if (PlaysOnEnable && !(KeepsState && IsPlaying)) Play();
        PoseNow();
    }

    protected internal override void OnDisable()
    {
        base.OnDisable();
        if (!KeepsState) Stop();
    }

    private protected override bool Advance(float seconds, List<ClipEvent> events)
    {
        if (current!.IsOver)
        {
            if (!queue.TryDequeue(out var next))
            {
                Stop();
                return false;
            }

            Begin(next);
        }

        current.Advance(seconds, isFresh, events);
        isFresh = false;
        return true;
    }

    private protected override void Lay(Puppet puppet) => current!.Lay(puppet);

    private void Begin(ClipState state)
    {
        current = state;
        current.Time = 0;
        isFresh = true;
        Puppet = state.GetPuppet(Transform);
    }
}
