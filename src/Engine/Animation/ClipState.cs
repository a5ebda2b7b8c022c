namespace Engine.Animation;

/// <summary>A clip in a <see cref="ClipPlayer"/>, with its playback time and speed.</summary>
[Exposed]
public sealed class ClipState
{
    private readonly ChannelSet channels = new();
    private readonly int[] places;
    private AnimatedRig? rig;

    internal ClipState(string name, AnimationClip clip)
    {
        Name = name;
        Clip = clip;
        places = channels.Add(clip);
    }

    [Exposed] public string Name { get; }

    [Exposed] public AnimationClip Clip { get; }

    [Exposed] public float Speed { get; set; } = 1;

    /// <summary>The playback time in seconds. Continues to increase while the clip loops.</summary>
    [Exposed] public float Time { get; set; }

    /// <summary>Whether the clip has reached its end. Always false for wrap modes that loop or hold the last frame.</summary>
    internal bool IsOver => Clip.Wrap is WrapMode.Once or WrapMode.Default && Time >= Clip.Length;

    private double Turns => Clip.Length > 0 ? Time / (double)Clip.Length : 1;

    internal AnimatedRig GetRig(Transform root) => rig ??= new AnimatedRig(root, channels);

    internal void Advance(float seconds, bool isFirst, List<ClipEvent> events)
    {
        double before = isFirst ? Turns - 1e-5 : Turns;
        Time += seconds * Speed;
        Clip.CollectEvents(before, Turns, events);
    }

    internal void ApplyTo(AnimatedRig rig)
    {
        var blend = rig.BeginBlend();
        Clip.AddTo(blend, places, Clip.ProgressAt(Turns), 1);
        rig.BlendTowards(blend, 1, null);
    }
}
