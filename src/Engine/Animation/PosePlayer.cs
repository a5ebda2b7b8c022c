namespace Engine.Animation;

/// <summary>The base of what moves a figure by clips.</summary>
/// <remarks>In every frame all players first let their time pass and work out their poses, on all cores, and then move what may only be moved on the main thread.</remarks>
[Exposed]
public abstract class PosePlayer : Behaviour, IPlayback
{
    private readonly List<ClipEvent> events = new(4);

    private protected PosePlayer()
    {
    }

    [Exposed, Stored] public float Speed { get; set; } = 1;

    /// <summary>Goes on where it was when the object becomes active again, as characters do. Effects start afresh.</summary>
    [Exposed, Stored] public bool KeepsState { get; set; }

    /// <summary>The figure's parts; null while there is nothing to play.</summary>
    private protected Puppet? Puppet { get; set; }

    /// <summary>Whether anything is to be worked out in this frame.</summary>
    internal bool IsPosing { get; private set; }

    /// <summary>A figure, rather than a door or a number that flies up.</summary>
    internal bool IsLarge => Puppet is { ChannelCount: > 8 };

    // ---- The steps of a frame --------------------------------------------------------------------------------

    /// <summary>Lets time pass and works out the pose, on any thread.</summary>
    internal void Play(float seconds)
    {
        IsPosing = Puppet is not null && Advance(seconds * Speed, events);
        if (IsPosing) Pose();
    }

    /// <summary>Whether its bones are nobody else's, and can be moved on any thread. Of several players for the same parts, the last one counts.</summary>
    private protected virtual bool OwnsBones => false;

    /// <summary>Moves the rest of the figure, on the main thread. Code that ran since the pose was worked out may have taken the clips away.</summary>
    internal void Move()
    {
        if (!OwnsBones) Puppet?.MoveBones();
        Puppet?.MoveOthers();
    }

    /// <summary>Tells what happened, when all figures stand in their new poses.</summary>
    internal virtual void Tell()
    {
        for (int i = 0; i < events.Count; i++) ClipCalls.Call(GameObject, events[i]);
        events.Clear();
    }

    /// <summary>Puts the figure into its present pose without waiting for the frame.</summary>
    private protected void PoseNow()
    {
        if (Puppet is null) return;
        Pose();
        Move();
    }

    private void Pose()
    {
        Puppet!.Begin();
        Lay(Puppet);
        if (OwnsBones) Puppet.MoveBones();
    }

    /// <summary>Answers whether there is a pose to work out. Runs on any thread.</summary>
    private protected abstract bool Advance(float seconds, List<ClipEvent> events);

    private protected abstract void Lay(Puppet puppet);

    protected internal override void OnEnable() => PoseStage.Enter(this);

    protected internal override void OnDisable()
    {
        PoseStage.Leave(this);
        events.Clear();
    }
}
