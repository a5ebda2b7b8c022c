namespace Engine.Audio;

/// <summary>No bank has a sound event of the path that was asked for.</summary>
public sealed class SoundMissingException(string path) : Exception($"There is no sound event {path}.")
{
    public string Path { get; } = path;
}
