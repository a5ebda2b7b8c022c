using Engine.Audio;

namespace KX.Game;

/// <summary>A sound of an entity: played once, or repeated with pauses.</summary>
/// <param name="cdtime">The length of the pauses in seconds.</param>
internal sealed class AudioData(string key, Sound? instance, bool loop, float cdtime)
{
    private float rest;

    public string key { get; } = key;

    public int audioId { get; init; }

    /// <summary>An id that several sounds can share, to be stopped together; 0 for none.</summary>
    public int audioIdtrigger { get; init; }

    /// <summary>The type of the sound: 2 for an exclusive one, which stops most other sounds of the entity.</summary>
    public int soundType { get; init; }

    /// <summary>Seconds of silence between two repetitions of a looped sound.</summary>
    public float cdtime { get; set; } = cdtime;

    /// <summary>Whether the sound starts again after its end.</summary>
    public bool loop { get; set; } = loop;

    public bool isTavern => soundType == 2;

    public bool isPlaying => instance?.State is not (null or SoundState.Stopped or SoundState.Stopping);

    public void Start()
    {
        rest = 0;
        instance?.Start();
    }

    public void Stop(bool fadesOut)
    {
        loop = false;
        instance?.Stop(fadesOut);
    }

    /// <summary>Ends the sound after the current repetition, or fades it out now if its event loops endlessly.</summary>
    public void Release()
    {
        loop = false;
        if (instance?.Event.Loops == true) instance.Stop();
    }

    /// <summary>Starts the next repetition when it is due. Returns false when the sound is over.</summary>
    public bool Update(float seconds)
    {
        if (isPlaying) return true;
        if (loop && (rest += seconds) >= cdtime) Start();
        return loop;
    }

    // ---- Sounds that depend on the hero's height -------------------------------------------------------------

    /// <summary>The height in metres at which the sound's parameter "height" is 0; null if the parameter isn't used.</summary>
    private float? height;
    private float curHeightOffset;

    public void BindHeight(float height)
    {
        if (instance?.Event is { Is3D: false, IsSnapshot: false }) this.height = height;
    }

    public void HearFrom(float heroHeight)
    {
        if (height is null || MathF.Abs(heroHeight - height.Value - curHeightOffset) <= 2) return;
        curHeightOffset = heroHeight - height.Value;
        instance!.SetParameter("height", curHeightOffset);
    }
}
