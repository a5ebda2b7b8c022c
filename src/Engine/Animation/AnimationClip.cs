namespace Engine.Animation;

/// <summary>An animation clip: the movement and component values of a figure's parts over time, with animation events.</summary>
/// <remarks>
/// Sampled at regular intervals, so that a pose is a quick interpolation between two frames. The last frame of a looping clip must equal the first,
/// or the pose jumps.
/// </remarks>
[Exposed]
public sealed class AnimationClip : EngineObject
{
    private readonly Vector4[] frames;
    private readonly bool[] isRotation;

    /// <summary>Creates a clip from the values of its channels (animated properties) in each frame.</summary>
    /// <param name="frames">The values of all channels, frame by frame: positions, rotations (quaternions), scales or member values.</param>
    public AnimationClip(float length, ClipChannel[] channels, Vector4[] frames)
    {
        if (channels.Length > 0 && (frames.Length == 0 || frames.Length % channels.Length != 0))
            throw new ArgumentException($"{frames.Length} values are not a multiple of {channels.Length} channels.");
        Length = MathF.Max(length, 0);
        Channels = channels;
        this.frames = frames;
        isRotation = Array.ConvertAll(channels, static channel => channel.Kind == ChannelKind.Rotation);
        FrameCount = channels.Length == 0 ? 1 : frames.Length / channels.Length;
        KeepShortestRotations();
    }

    /// <summary>The duration in seconds.</summary>
    [Exposed] public float Length { get; }

    /// <summary>How the clip continues after its end.</summary>
    [Exposed] public WrapMode Wrap { get; init; } = WrapMode.Once;

    /// <summary>The animation events, sorted by time.</summary>
    public ClipEvent[] Events { get; init; } = [];

    /// <summary>The root motion: at each frame the movement of the object since the start of the clip, in local space. Empty without any.</summary>
    public Vector3[] Travel { get; init; } = [];

    public IReadOnlyList<ClipChannel> Channels { get; }

    public int FrameCount { get; }

    public override long MemoryEstimate => (frames.Length * 16L) + (Travel.Length * 12L);

    internal ReadOnlySpan<Vector4> Frames => frames;

    // ---- Time ------------------------------------------------------------------------------------------------
    // Time within a clip is counted in turns (normalized time): 1 is one pass through the clip, so that clips of any length can be synchronized.

    /// <summary>Converts a normalized time to the position within the clip, 0 to 1, by the wrap mode.</summary>
    internal float ProgressAt(double turns) => Wrap switch
    {
        WrapMode.Loop => (float)(turns - Math.Floor(turns)),
        WrapMode.PingPong => (float)(1 - Math.Abs(turns - (Math.Floor(turns / 2) * 2) - 1)),
        _ => (float)Math.Clamp(turns, 0, 1),
    };

    /// <summary>
    /// Returns the total root motion from the start to a normalized time. The passes of a looping clip add up, those of a ping-pong clip don't.
    /// </summary>
    internal Vector3 RootMotionAt(double turns)
    {
        if (Travel.Length == 0) return default;
        float completed = Wrap == WrapMode.Loop ? (float)Math.Floor(turns) : 0;
        float at = ProgressAt(turns) * (Travel.Length - 1);
        int frame = (int)at;
        return (Travel[^1] * completed) + Vector3.Lerp(Travel[frame], Travel[Math.Min(frame + 1, Travel.Length - 1)], at - frame);
    }

    /// <summary>Appends the animation events after one normalized time and up to another, each only once, even over several passes.</summary>
    internal void CollectEvents(double turnsBefore, double turns, List<ClipEvent> into)
    {
        foreach (var animationEvent in Events)
        {
            double progress = Length > 0 ? animationEvent.Time / Length : 0;
            double last = Wrap switch
            {
                WrapMode.Loop => Math.Max(Math.Floor(turns - progress), 0) + progress,
                WrapMode.PingPong => Math.Max((Math.Floor((turns - progress) / 2) * 2) + progress, (Math.Floor((turns + progress) / 2) * 2) - progress),
                _ => progress,
            };
            if (last > turnsBefore && last <= turns) into.Add(animationEvent);
        }
    }

    // ---- Poses -----------------------------------------------------------------------------------------------

    /// <summary>Adds the pose that the clip has at a given time to a weighted blend.</summary>
    /// <param name="indices">The index of each channel in the blend.</param>
    /// <param name="progress">The time as a fraction of the length, 0 to 1.</param>
    internal void AddTo(PoseBlend blend, int[] indices, float progress, float weight)
    {
        float at = progress * (FrameCount - 1);
        int frame = Math.Clamp((int)at, 0, FrameCount - 1);
        float part = at - frame;
        var before = frames.AsSpan(frame * indices.Length, indices.Length);
        var after = frames.AsSpan(Math.Min(frame + 1, FrameCount - 1) * indices.Length, indices.Length);
        for (int i = 0; i < indices.Length; i++) blend.Add(indices[i], before[i] + ((after[i] - before[i]) * part), weight, isRotation[i]);
    }

    /// <summary>
    /// Makes rotations interpolate the short way, by negating quaternions where necessary. The negative of a quaternion is the same rotation.
    /// </summary>
    private void KeepShortestRotations()
    {
        for (int channel = 0; channel < Channels.Count; channel++)
        {
            if (!isRotation[channel]) continue;
            for (int i = channel + Channels.Count; i < frames.Length; i += Channels.Count)
                if (Vector4.Dot(frames[i], frames[i - Channels.Count]) < 0) frames[i] = -frames[i];
        }
    }
}
