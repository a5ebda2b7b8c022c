namespace Engine.Audio;

/// <summary>A mixer bus: a group of sounds with a common volume. "bus:/" contains "bus:/Fx", which contains "bus:/Fx/Steps".</summary>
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

    /// <summary>The volume, clamped to 0 to 1, so that a value given in percent can't hurt the player's ears.</summary>
    [Exposed] public float Volume { get; set => field = Math.Clamp(value, 0, 1); } = 1;

    [Exposed] public bool IsMuted { get; set; }

    /// <summary>The ducking factor of this frame: the lowest one that playing events set for this bus in <see cref="SoundEvent.Levels"/>.</summary>
    internal float Level { get; set; } = 1;

    /// <summary>The resulting volume factor: volume and ducking of this bus and all its parents; 0 if one of them is muted.</summary>
    internal float Gain => IsMuted ? 0 : Volume * Level * (parent?.Gain ?? 1);
}
