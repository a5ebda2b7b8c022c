namespace Engine.Audio;

/// <summary>The definition of a sound, found by its path: its clips, volume, range and parameters.</summary>
[Record]
public sealed class SoundEvent
{
    /// <summary>The path, like "event:/Fx/Door/Open".</summary>
    public string Path = "";

    /// <summary>Spatial audio: whether volume and panning depend on the position in the world.</summary>
    public bool Is3D;

    /// <summary>
    /// Groups of clips, each for a range of a parameter. The event plays a random clip from the first group that fits. If it loops with pauses, it
    /// chooses again for each repetition.
    /// </summary>
    public List<SoundChoice> Choices = [];

    public bool Loops;

    /// <summary>The pause between two repetitions of a loop: minimum and maximum in seconds. 0 repeats the same clip without a gap.</summary>
    public Vector2 Pause;

    public float Volume = 1;

    /// <summary>The range of the random playback speed: minimum and maximum.</summary>
    public Vector2 Pitch = Vector2.One;

    public float FadeIn;
    public float FadeOut = 0.3f;

    /// <summary>The distance in metres up to which the sound has full volume. The attenuation begins there.</summary>
    public float Near = 2;

    /// <summary>The distance in metres from which the sound is inaudible.</summary>
    public float Far = 30;

    /// <summary>The mixer bus, like "bus:/Music".</summary>
    public string Bus = "bus:/";

    public List<SoundParameter> Parameters = [];

    /// <summary>Volumes for other buses while the event plays (ducking).</summary>
    public List<BusLevel> Levels = [];

    /// <summary>Whether the event has no clips, and only changes the volumes of buses until it is stopped.</summary>
    public bool IsSnapshot => Levels.Count > 0 && Choices.Count == 0;
}

/// <summary>The clips that a sound event can play while one of its parameters is in a certain range.</summary>
[Record]
public sealed class SoundChoice
{
    public List<AudioClip> Clips = [];

    /// <summary>The parameter whose value must lie between <see cref="From"/> and <see cref="To"/>; empty if the choice always fits.</summary>
    public string By = "";

    public float From;
    public float To;
}

/// <summary>A number that code can set on a playing event. It can affect the volume, the speed and the choice of clips.</summary>
[Record]
public sealed class SoundParameter
{
    public string Name = "";
    public float Value;

    /// <summary>The volume factor by parameter value. Without keys the parameter doesn't affect the volume.</summary>
    public AnimationCurve Volume = new();

    /// <summary>The playback speed factor by parameter value. Without keys the parameter doesn't affect the speed.</summary>
    public AnimationCurve Pitch = new();
}

/// <summary>A mixer bus, and the volume factor from 0 to 1 that a sound event gives it while the event plays.</summary>
[Record]
public sealed class BusLevel
{
    public string Bus = "";
    public float Volume = 1;
}
