namespace Engine.Audio;

/// <summary>What a sound is doing. The rules of the game know the numbers.</summary>
[Exposed]
public enum SoundState
{
    Playing = 0,

    /// <summary>Paused, and ready to go on.</summary>
    Sustaining = 1,
    Stopped = 2,
    Starting = 3,

    /// <summary>Fading out.</summary>
    Stopping = 4,
}
