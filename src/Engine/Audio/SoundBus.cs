namespace Engine.Audio;

/// <summary>A group of sounds that is turned up, down and off together. "bus:/Fx/Steps" lies within "bus:/Fx", and that within "bus:/".</summary>
[Exposed]
public sealed class SoundBus
{
    private readonly SoundBus? parent;

    internal SoundBus(string path, SoundBus? parent)
    {
        Path = path;
        this.parent = parent;
    }

    [Exposed] public string Path { get; }

    /// <summary>0 to 1; what lies outside counts as the nearest, or percents would hurt the player's ears.</summary>
    [Exposed] public float Volume { get; set => field = Math.Clamp(value, 0, 1); } = 1;

    [Exposed] public bool IsMuted { get; set; }

    /// <summary>What the snapshots that last now leave of it.</summary>
    internal float Level { get; set; } = 1;

    /// <summary>How loud its sounds are in the end.</summary>
    internal float Gain => IsMuted ? 0 : Volume * Level * (parent?.Gain ?? 1);
}
