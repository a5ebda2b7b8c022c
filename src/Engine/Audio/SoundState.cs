namespace Engine.Audio;

/// <summary>The playback state of a sound. Game scripts use the values.</summary>
[Exposed]
public enum SoundState
{
    Playing = 0,

    /// <summary>Paused; can be resumed.</summary>
    Sustaining = 1,
    Stopped = 2,
    Starting = 3,

    /// <summary>Fading out.</summary>
    Stopping = 4,
}
