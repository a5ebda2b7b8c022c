namespace Engine.Audio;

/// <summary>Something that can be heard, by its path: which clips it is made of, how it carries and what changes it.</summary>
[Record]
public sealed class SoundEvent
{
    /// <summary>"event:/Fx/Door/Open".</summary>
    public string Path = "";

    /// <summary>Heard from where it is, or everywhere alike.</summary>
    public bool Is3D;

    /// <summary>One of the choices that fit the parameters plays, and one of its clips by chance.</summary>
    public List<SoundChoice> Choices = [];

    public bool Loops;

    /// <summary>Seconds of silence between two rounds of a loop, from the least to the most.</summary>
    public Vector2 Pause;

    public float Volume = 1;

    /// <summary>Each time a little higher or lower: the least and the most speed.</summary>
    public Vector2 Pitch = Vector2.One;

    public float FadeIn;
    public float FadeOut = 0.3f;

    /// <summary>Up to this distance it is heard in full.</summary>
    public float Near = 2;

    /// <summary>From this distance on it is not heard any more.</summary>
    public float Far = 30;

    /// <summary>The bus that it is mixed on: "bus:/Music".</summary>
    public string Bus = "bus:/";

    public List<SoundParameter> Parameters = [];

    /// <summary>Buses that are turned down while it lasts. An event that does nothing else is a snapshot.</summary>
    public List<BusLevel> Levels = [];

    public bool IsSnapshot => Levels.Count > 0 && Choices.Count == 0;
}

/// <summary>Clips for a range of a parameter.</summary>
[Record]
public sealed class SoundChoice
{
    public List<AudioClip> Clips = [];

    /// <summary>The parameter that decides; none when there is nothing to decide.</summary>
    public string By = "";

    public float From;
    public float To;
}

/// <summary>A value that code can set on a playing event.</summary>
[Record]
public sealed class SoundParameter
{
    public string Name = "";
    public float Value;

    /// <summary>How loud the event is for each value; without keys the same for all.</summary>
    public AnimationCurve Volume = new();

    /// <summary>How fast it plays for each value; without keys the same for all.</summary>
    public AnimationCurve Pitch = new();
}

/// <summary>How loud a bus is, 0 to 1.</summary>
[Record]
public sealed class BusLevel
{
    public string Bus = "";
    public float Volume = 1;
}
