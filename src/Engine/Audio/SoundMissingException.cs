namespace Engine.Audio;

/// <summary>Thrown when no loaded bank contains the requested sound event.</summary>
public sealed class SoundMissingException(string path) : Exception($"There is no sound event {path}.")
{
    public string Path { get; } = path;
}
