namespace Engine.Audio;

/// <summary>A set of sound events that are loaded together. <see cref="Sounds.Add"/> registers them.</summary>
[Exposed]
public sealed class SoundBank : DataAsset
{
    public List<SoundEvent> Events = [];
}
