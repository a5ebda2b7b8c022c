namespace Engine.Audio;

/// <summary>The playback state of a sound. Scripts see the states as numbers, so these must not change.</summary>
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
