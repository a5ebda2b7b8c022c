namespace Engine.Animation;

/// <summary>A movement: where the parts of a figure are and what values they have, frame by frame, with events between them.</summary>
/// <remarks>
/// Frames follow each other evenly from the start to the end, and each holds four numbers for every channel, so that any
/// moment is one quick blend of two neighbours. A clip that loops ends in the pose in which it starts.
/// </remarks>
[Exposed]
public sealed class AnimationClip : EngineObject
{
    private readonly Vector4[] frames;
    private readonly bool[] isRotation;

    /// <param name="frames">For each frame a value of each channel: x, y and z of places and scales, quaternions, or what a member holds.</param>
    public AnimationClip(float length, ClipChannel[] channels, Vector4[] frames)
    {
        if (channels.Length > 0 && (frames.Length == 0 || frames.Length % channels.Length != 0))
            throw new ArgumentException($"{frames.Length} values can't be shared out among {channels.Length} channels.");
        Length = MathF.Max(length, 0);
        Channels = channels;
        this.frames = frames;
        isRotation = Array.ConvertAll(channels, static channel => channel.Kind == ChannelKind.Rotation);
        FrameCount = channels.Length == 0 ? 1 : frames.Length / channels.Length;
        KeepShortWays();
    }

    /// <summary>In seconds.</summary>
    [Exposed] public float Length { get; }

    /// <summary>What comes after the end, unless the player says otherwise.</summary>
    [Exposed] public WrapMode Wrap { get; init; } = WrapMode.Once;

    /// <summary>By time.</summary>
    public ClipEvent[] Events { get; init; } = [];

    /// <summary>How far the movement has carried the figure itself at each frame. Empty for one on the spot.</summary>
    public Vector3[] Travel { get; init; } = [];

    public IReadOnlyList<ClipChannel> Channels { get; }

    public int FrameCount { get; }

    public override long MemoryEstimate => (frames.Length * 16L) + (Travel.Length * 12L);

    internal bool IsLooping => Wrap is WrapMode.Loop or WrapMode.PingPong;

    internal ReadOnlySpan<Vector4> Frames => frames;

    // ---- Time ------------------------------------------------------------------------------------------------
    // A turn is one run through the clip; players count in turns, so that clips of any length can go in step.

    /// <summary>How far through the clip one is after some turns, 0 to 1.</summary>
    internal float ShareOf(double turns) => Wrap switch
    {
        WrapMode.Loop => (float)(turns - Math.Floor(turns)),
        WrapMode.PingPong => (float)(1 - Math.Abs(turns - (Math.Floor(turns / 2) * 2) - 1)),
        _ => (float)Math.Clamp(turns, 0, 1),
    };

    /// <summary>How far the movement has carried the figure after some turns.</summary>
    internal Vector3 TravelAt(double turns)
    {
        if (Travel.Length == 0) return default;
        double whole = IsLooping ? Math.Floor(turns) : 0;
        float at = (float)Math.Clamp(turns - whole, 0, 1) * (Travel.Length - 1);
        int frame = (int)at;
        return (Travel[^1] * (float)whole) + Vector3.Lerp(Travel[frame], Travel[Math.Min(frame + 1, Travel.Length - 1)], at - frame);
    }

    /// <summary>Collects the events after one moment and up to another.</summary>
    internal void NoteEvents(double turnsBefore, double turns, List<ClipEvent> into)
    {
        foreach (var happens in Events)
        {
            double share = Length > 0 ? happens.Time / Length : 0;
            double last = (IsLooping ? Math.Max(Math.Floor(turns - share), 0) : 0) + share;
            if (last > turnsBefore && last <= turns) into.Add(happens);
        }
    }

    // ---- Poses -----------------------------------------------------------------------------------------------

    /// <summary>Adds the pose of a moment to a mixture.</summary>
    /// <param name="places">Where the mixture has each channel.</param>
    /// <param name="share">The moment as a share of the length, 0 to 1.</param>
    internal void AddTo(PoseMixture mixture, int[] places, float share, float weight)
    {
        float at = share * (FrameCount - 1);
        int frame = Math.Clamp((int)at, 0, FrameCount - 1);
        float part = at - frame;
        var before = frames.AsSpan(frame * places.Length, places.Length);
        var after = frames.AsSpan(Math.Min(frame + 1, FrameCount - 1) * places.Length, places.Length);
        for (int i = 0; i < places.Length; i++) mixture.Add(places[i], before[i] + ((after[i] - before[i]) * part), weight, isRotation[i]);
    }

    /// <summary>A rotation and its negative are the same turn: neighbours that are near each other blend the short way.</summary>
    private void KeepShortWays()
    {
        for (int channel = 0; channel < Channels.Count; channel++)
        {
            if (!isRotation[channel]) continue;
            for (int i = channel + Channels.Count; i < frames.Length; i += Channels.Count)
                if (Vector4.Dot(frames[i], frames[i - Channels.Count]) < 0) frames[i] = -frames[i];
        }
    }
}
