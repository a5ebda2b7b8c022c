namespace Engine.Audio;

/// <summary>An instance of a <see cref="SoundEvent"/>: its position, playback time and parameter values.</summary>
/// <remarks>
/// Its time advances whether it is audible or not. It has a voice in the mixer only while it is audible, so that many distant
/// sounds don't use up the limited number of voices.
/// </remarks>
[Exposed]
public sealed class Sound
{
    /// <summary>The volume below which a sound counts as inaudible and gets no voice.</summary>
    private const float Silence = 1e-3f;

    /// <summary>The length of a clip in seconds from which a sound without a position counts as music or ambience.</summary>
    private const float BackgroundLength = 5;

    private readonly SoundEvent source;
    private readonly SoundBus bus;
    private readonly float[] values;
    private AudioClip? clip;
    private Voice? voice;
    private Transform? followed;
    private bool isReleased;
    private float pitch;
    private float fade;

    /// <summary>The playback position in seconds; negative during the pause before the next repetition.</summary>
    private double playbackTime;

    internal Sound(SoundEvent source)
    {
        this.source = source;
        bus = Sounds.GetBus(source.Bus);
        values = [.. source.Parameters.Select(static parameter => parameter.Value)];
    }

    public SoundEvent Event => source;

    [Exposed] public SoundState State { get; private set; } = SoundState.Stopped;

    /// <summary>The position in the world. While the sound follows an object, it is updated in each frame.</summary>
    [Exposed] public Vector3 Position { get; set; }

    // ---- Playback control ------------------------------------------------------------------------------------

    /// <summary>Makes the sound follow an object. When that is destroyed, a looping sound stops; any other plays to its end.</summary>
    [Exposed]
    public void AttachTo(Transform target)
    {
        followed = target;
        Position = target.Position;
    }

    /// <summary>Plays from the start, even if it is already playing. Does nothing if the sound was released and is stopped.</summary>
    [Exposed]
    public void Start()
    {
        if (isReleased && State == SoundState.Stopped) return;
        ReleaseVoice();
        fade = source.FadeIn > 0 ? 0 : 1;
        Begin();
        if (State == SoundState.Stopped) Sounds.AddPlaying(this);
        State = SoundState.Starting;
    }

    /// <param name="fadesOut">Whether the sound fades out over <see cref="SoundEvent.FadeOut"/>. A paused one always stops immediately.</param>
    [Exposed]
    public void Stop(bool fadesOut = true)
    {
        if (State == SoundState.Stopped) return;
        if (fadesOut && source.FadeOut > 0 && State != SoundState.Sustaining) State = SoundState.Stopping;
        else End();
    }

    [Exposed]
    public void Pause()
    {
        if (State is not (SoundState.Playing or SoundState.Starting)) return;
        State = SoundState.Sustaining;
        ReleaseVoice();
    }

    [Exposed]
    public void Resume()
    {
        if (State == SoundState.Sustaining) State = SoundState.Playing;
    }

    /// <summary>Lets the sound play on. Once it has ended or was stopped, it can't be started again.</summary>
    [Exposed] public void Release() => isReleased = true;

    /// <summary>Sets a parameter of the event. Unknown names are ignored.</summary>
    [Exposed]
    public void SetParameter(string name, float value)
    {
        for (int i = 0; i < values.Length; i++)
            if (source.Parameters[i].Name == name) values[i] = value;
    }

    [Exposed]
    public float GetParameter(string name)
    {
        for (int i = 0; i < values.Length; i++)
            if (source.Parameters[i].Name == name) return values[i];
        return 0;
    }

    // ---- Update ----------------------------------------------------------------------------------------------

    /// <summary>Ducking: lowers the buses in <see cref="SoundEvent.Levels"/> for this frame, in proportion to the sound's own fade.</summary>
    internal void ApplyDucking()
    {
        if (State == SoundState.Sustaining) return;
        foreach (var level in source.Levels)
        {
            var other = Sounds.GetBus(level.Bus);
            other.Level = MathF.Min(other.Level, Mathx.Lerp(1, level.Volume, fade));
        }
    }

    internal void Update(float seconds, Transform? listener, Vector3 right)
    {
        if (State is SoundState.Stopped or SoundState.Sustaining) return;
        // The time since the last frame passed before the sound started.
        if (State == SoundState.Starting) seconds = 0;
        Fade(seconds);
        Follow();
        if (State != SoundState.Stopped) Advance(seconds);
        if (State != SoundState.Stopped) UpdateVoice(listener, right);
    }

    private void Fade(float seconds)
    {
        if (State == SoundState.Stopping)
        {
            fade -= seconds / source.FadeOut;
            if (fade <= 0) End();
            return;
        }

        State = SoundState.Playing;
        fade = source.FadeIn > 0 ? MathF.Min(1, fade + (seconds / source.FadeIn)) : 1;
    }

    private void Follow()
    {
        if (followed) Position = followed!.Position;
        else if (followed is { IsDestroyed: true } && source.Loops) Stop();
    }

    private void Advance(float seconds)
    {
        bool hasWaited = playbackTime < 0;
        playbackTime += hasWaited ? seconds : seconds * pitch * Curve(static parameter => parameter.Pitch);
        // Each repetition starts at its first sample, however long the frame is.
        if (hasWaited && playbackTime > 0) playbackTime = 0;
        float length = clip ? clip!.Length : 0;
        if (source.IsSnapshot || playbackTime < length) return;
        if (!source.Loops)
        {
            End();
        }
        else if (source.Pause.Y > 0 || length <= 0)
        {
            ReleaseVoice();
            Begin();
            playbackTime = -MathF.Max(SharedRandom.Range(source.Pause.X, source.Pause.Y), 0.05f);
        }
        else
        {
            playbackTime %= length;
        }
    }

    private void UpdateVoice(Transform? listener, Vector3 right)
    {
        float gain = source.Volume * fade * bus.Gain * Curve(static parameter => parameter.Volume);
        float side = 0;
        if (source.Is3D) gain *= listener ? SoundPropagation.GetVolume(Position, listener!.Position, right, source.Near, source.Far, out side) : 0;
        if (gain < Silence || playbackTime < 0 || !clip)
        {
            ReleaseVoice();
            return;
        }

        if (voice is null) PlayedContent.Add(source.Path, clip!.Name);
        voice ??= Mixer.StartVoice(clip!, playbackTime, source.Loops && source.Pause.Y <= 0, isBackground: !source.Is3D && clip!.Length > BackgroundLength);
        voice?.Set(gain, side, pitch * Curve(static parameter => parameter.Pitch));
    }

    private float Curve(Func<SoundParameter, AnimationCurve> curve)
    {
        float product = 1;
        for (int i = 0; i < values.Length; i++)
            if (curve(source.Parameters[i]) is { Length: > 0 } found) product *= found.Evaluate(values[i]);
        return product;
    }

    // ---- Start and end ---------------------------------------------------------------------------------------

    /// <summary>Chooses what to play next: a random clip of the first <see cref="SoundChoice"/> for the parameters, at a random pitch.</summary>
    private void Begin()
    {
        playbackTime = 0;
        pitch = SharedRandom.Range(source.Pitch.X, source.Pitch.Y);
        var before = clip;
        clip = null;
        foreach (var choice in source.Choices)
        {
            if (choice.Clips.Count == 0 || !Fits(choice)) continue;
            int index = SharedRandom.Range(0, choice.Clips.Count);
            // The same clip twice in a row sounds artificial.
            if (ReferenceEquals(choice.Clips[index], before)) index = (index + 1) % choice.Clips.Count;
            clip = choice.Clips[index];
            return;
        }
    }

    private bool Fits(SoundChoice choice) => choice.By.Length == 0 || GetParameter(choice.By) is var value && value >= choice.From && value <= choice.To;

    private void End()
    {
        State = SoundState.Stopped;
        ReleaseVoice();
    }

    private void ReleaseVoice()
    {
        voice?.Release();
        voice = null;
    }
}
