namespace Engine.Animation;

/// <summary>A clip in a <see cref="ClipPlayer"/>, with its playback time and speed.</summary>
[Exposed]
public sealed class ClipState
{
    private readonly ChannelSet channels = new();
    private readonly int[] places;
    private AnimatedRig? puppet;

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

    /// <summary>Whether the clip has ended. It then shows its last frame.</summary>
    internal bool IsOver => Clip.Wrap is WrapMode.Once or WrapMode.Default && Time >= Clip.Length;

    private double Turns => Clip.Length > 0 ? Time / (double)Clip.Length : 1;

    internal AnimatedRig GetPuppet(Transform root) => puppet ??= new AnimatedRig(root, channels);

    internal void Advance(float seconds, bool isFirst, List<ClipEvent> events)
    {
        double before = isFirst ? Turns - 1e-5 : Turns;
        Time += seconds * Speed;
        Clip.NoteEvents(before, Turns, events);
    }

    internal void Lay(AnimatedRig puppet)
    {
        var mixture = puppet.BeginMixture();
        Clip.AddTo(mixture, places, Clip.ShareOf(Turns), 1);
        puppet.Lay(mixture, 1, null);
    }
}
