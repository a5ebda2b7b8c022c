namespace Engine.Animation;

/// <summary>Base class of the components that play animation clips.</summary>
/// <remarks>
/// In each frame, all players first compute their poses, partly on several threads. Then the main thread applies what isn't thread-safe.
/// </remarks>
[Exposed]
public abstract class PosePlayer : Behaviour, IPlayback
{
    private readonly List<ClipEvent> events = new(4);

    private protected PosePlayer()
    {
    }

    [Exposed, Stored] public float Speed { get; set; } = 1;

    /// <summary>
    /// Whether playback resumes where it was when the object becomes active again, as for characters. Otherwise it starts anew, as for effects.
    /// </summary>
    [Exposed, Stored] public bool KeepsState { get; set; }

    /// <summary>The animated parts of the figure; null without a clip or controller to play.</summary>
    private protected AnimatedRig? Rig { get; set; }

    /// <summary>Whether the last <see cref="Play"/> computed a pose.</summary>
    internal bool IsPosing { get; private set; }

    /// <summary>Whether the figure has enough channels (animated properties) to be worth another thread, like a character.</summary>
    internal bool IsLarge => Rig is { ChannelCount: > 8 };

    // ---- Steps of a frame ------------------------------------------------------------------------------------

    /// <summary>Advances the time and computes the pose. Runs on any thread.</summary>
    internal void Play(float seconds)
    {
        IsPosing = Rig is not null && Advance(seconds * Speed, events);
        if (IsPosing) Pose();
    }

    /// <summary>Whether no other player animates the same bones, so that any thread may apply the pose. Otherwise the main thread does.</summary>
    private protected virtual bool OwnsBones => false;

    /// <summary>
    /// Applies the part of the pose that needs the main thread: component values, interface transforms, and bones that other players may animate.
    /// </summary>
    internal void Move()
    {
        if (!OwnsBones) Rig?.MoveBones();
        Rig?.MoveOthers();
    }

    /// <summary>Raises the animation events, once all figures have their new poses.</summary>
    internal virtual void RaiseEvents()
    {
        for (int i = 0; i < events.Count; i++) AnimationEventCalls.Call(GameObject, events[i]);
        events.Clear();
    }

    /// <summary>Computes the pose at the current time and applies it immediately.</summary>
    private protected void PoseNow()
    {
        if (Rig is null) return;
        Pose();
        Move();
    }

    private void Pose()
    {
        Rig!.Begin();
        ComputePose(Rig);
        if (OwnsBones) Rig.MoveBones();
    }

    /// <summary>
    /// Advances the time and collects the animation events. Returns false when no pose is needed, as for a figure out of view. Runs on any
    /// thread.
    /// </summary>
    private protected abstract bool Advance(float seconds, List<ClipEvent> events);

    private protected abstract void ComputePose(AnimatedRig rig);

    protected internal override void OnEnable() => AnimationSystem.Add(this);

    protected internal override void OnDisable()
    {
        AnimationSystem.Remove(this);
        events.Clear();
    }
}
