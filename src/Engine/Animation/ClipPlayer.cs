namespace Engine.Animation;

/// <summary>Plays single clips by name, without a state machine: doors, camera shakes, damage numbers.</summary>
[Exposed]
public sealed class ClipPlayer : PosePlayer
{
    private readonly List<ClipState> states = [];
    private readonly List<ClipState> queue = [];
    private ClipState? current;
    private bool isFresh;

    /// <summary>All registered clips. Setting them stops playback, and registers each new clip under its own name.</summary>
    [Stored]
    public AnimationClip?[] Clips
    {
        get => [.. states.Select(static state => state.Clip)];
        set
        {
            Stop();
            states.Clear();
            foreach (var clip in value)
                if (clip) AddClip(clip!, clip!.Name);
        }
    }

    /// <summary>The clip that <see cref="Play()"/> plays, also on enabling if <see cref="PlaysOnEnable"/> is set.</summary>
    [Exposed, Stored] public AnimationClip? DefaultClip { get; set; }

    [Exposed, Stored] public bool PlaysOnEnable { get; set; } = true;

    /// <summary>All clips in the order of their registration, with their playback time and speed.</summary>
    public IReadOnlyList<ClipState> States => states;

    [Exposed] public bool IsPlaying => current is not null;

    /// <summary>The clip that plays now, or null.</summary>
    [Exposed] public ClipState? Current => current;

    // ---- Clips -----------------------------------------------------------------------------------------------

    /// <summary>Returns a clip with its playback time and speed by name, or null.</summary>
    [Exposed]
    public ClipState? GetState(string name) =>
        states.Find(state => state.Name == name) ?? (DefaultClip && DefaultClip!.Name == name ? AddClip(DefaultClip, name) : null);

    /// <summary>Registers a clip under a name. Replaces the clip that had this name, and stops it if it plays.</summary>
    [Exposed]
    public ClipState AddClip(AnimationClip clip, string name)
    {
        RemoveClip(name);
        var state = new ClipState(name, clip);
        states.Add(state);
        return state;
    }

    /// <summary>Removes a clip, also from the queue. If it plays, playback stops and the queue is cleared.</summary>
    [Exposed]
    public void RemoveClip(string name)
    {
        if (current?.Name == name) Stop();
        queue.RemoveAll(state => state.Name == name);
        states.RemoveAll(state => state.Name == name);
    }

    // ---- Playing ---------------------------------------------------------------------------------------------

    /// <summary>Plays the default clip from its start. Returns false without one.</summary>
    [Exposed] public bool Play() => DefaultClip && Play(DefaultClip!.Name);

    /// <summary>
    /// Plays a clip from its start, instead of the current and all queued ones. Returns false when there is none of that name, which is logged.
    /// </summary>
    [Exposed]
    public bool Play(string name)
    {
        if (Find(name) is not { } state) return false;
        queue.Clear();
        Begin(state);
        return true;
    }

    /// <summary>
    /// Adds a clip to the queue, or plays it immediately if none is playing. Returns false when there is none of that name, which is logged.
    /// </summary>
    [Exposed]
    public bool Queue(string name)
    {
        if (Find(name) is not { } state) return false;
        if (current is null) Begin(state);
        else queue.Add(state);
        return true;
    }

    /// <summary>Stops playback. The animated object keeps its current pose.</summary>
    [Exposed]
    public void Stop()
    {
        queue.Clear();
        current = null;
        Rig = null;
    }

    /// <summary>Immediately applies the pose of the current clip, for example after its <see cref="ClipState.Time"/> was set.</summary>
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
            if (queue.Count == 0)
            {
                Stop();
                return false;
            }

            Begin(queue[0]);
            queue.RemoveAt(0);
        }

        current.Advance(seconds, isFresh, events);
        isFresh = false;
        return true;
    }

    private protected override void ComputePose(AnimatedRig rig) => current!.ApplyTo(rig);

    private ClipState? Find(string name)
    {
        var state = GetState(name);
        if (state is null) MissingNames.Report("animation clip", name, GameObject.Name);
        return state;
    }

    private void Begin(ClipState state)
    {
        PlayedContent.Add("", state.Name);
        current = state;
        current.Time = 0;
        isFresh = true;
        Rig = state.GetRig(Transform);
    }
}
