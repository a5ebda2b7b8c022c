namespace Engine.Audio;

/// <summary>Sound events that are loaded together. <see cref="Sounds.Add"/> makes them known.</summary>
[Exposed]
public sealed class SoundBank : DataAsset
{
    public List<SoundEvent> Events = [];
}
