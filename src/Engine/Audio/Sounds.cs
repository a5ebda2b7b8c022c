using Engine.Rendering;

namespace Engine.Audio;

/// <summary>The sound system: events, buses and playback. Without a sound device everything runs the same, in silence.</summary>
[Exposed]
public static class Sounds
{
    private const string MasterPath = "bus:/";

    private static readonly Dictionary<string, SoundEvent> events = new(StringComparer.OrdinalIgnoreCase);
    private static readonly Dictionary<string, SoundBus> buses = new(StringComparer.OrdinalIgnoreCase) { [MasterPath] = new SoundBus(MasterPath, null) };
    private static readonly List<Sound> playing = [];

    static Sounds() => GameLoop.Add(FramePhase.BeforeRender, Update);

    // ---- Events ----------------------------------------------------------------------------------------------

    /// <summary>Registers the events of a bank. Of two with the same path, the later one is used.</summary>
    [Exposed]
    public static void Add(SoundBank bank)
    {
        // Opens the sound device now, so that the first sound doesn't have to wait for it.
        Mixer.Start();
        foreach (var soundEvent in bank.Events) events[soundEvent.Path] = soundEvent;
    }

    [Exposed]
    public static void Remove(SoundBank bank)
    {
        foreach (var soundEvent in bank.Events)
            if (events.GetValueOrDefault(soundEvent.Path) == soundEvent) events.Remove(soundEvent.Path);
    }

    /// <summary>Returns the event for a path, or null.</summary>
    public static SoundEvent? Find(string path) => events.GetValueOrDefault(path);

    /// <summary>The paths of all registered events.</summary>
    public static IReadOnlyCollection<string> Paths => events.Keys;

    /// <summary>Creates a sound for an event, ready to start. Throws a <see cref="SoundMissingException"/> when no bank has the event.</summary>
    public static Sound Create(string path) => new(Find(path) ?? throw new SoundMissingException(path));

    /// <summary>Creates a sound for an event, ready to start. The event needn't be in a bank.</summary>
    public static Sound Create(SoundEvent soundEvent) => new(soundEvent);

    /// <summary>Plays an event at a position. It can't be stopped, so it must not loop. An unknown event is logged as an error.</summary>
    [Exposed]
    public static void PlayOnce(string path, Vector3 position = default)
    {
        if (Find(path) is not { } found)
        {
            MissingNames.Report("sound event", path, "the sound banks");
            return;
        }

        var sound = new Sound(found) { Position = position };
        sound.Start();
        sound.Release();
    }

    /// <summary>Returns the bus for a path. Creates it on first use.</summary>
    [Exposed]
    public static SoundBus GetBus(string path)
    {
        if (buses.TryGetValue(path, out var bus)) return bus;
        int slash = path.LastIndexOf('/');
        var parent = GetBus(slash < MasterPath.Length ? MasterPath : path[..slash]);
        return buses[path] = new SoundBus(path, parent);
    }

    // ---- Update ----------------------------------------------------------------------------------------------

    internal static IReadOnlyList<Sound> Playing => playing;

    /// <summary>Adds a started sound to <see cref="Playing"/>, which may still contain it after a stop in the same frame.</summary>
    internal static void AddPlaying(Sound sound)
    {
        if (!playing.Contains(sound)) playing.Add(sound);
    }

    private static void Update()
    {
        if (playing.Count == 0) return;
        foreach (var bus in buses.Values) bus.Level = 1;
        for (int i = 0; i < playing.Count; i++) playing[i].ApplyDucking();
        // Without a listener, sounds are heard from the main camera.
        var camera = Camera.Main.OrNull()?.Transform;
        var listener = SoundListener.Current.OrNull()?.Transform ?? camera;
        // Left and right are those of the image: the listener may be an entity that faces the camera.
        var right = (camera ?? listener)?.Right ?? Vector3.UnitX;
        int kept = 0;
        for (int i = 0; i < playing.Count; i++)
        {
            playing[i].Update(Time.UnscaledDeltaTime, listener, right);
            if (playing[i].State != SoundState.Stopped) playing[kept++] = playing[i];
        }

        playing.RemoveRange(kept, playing.Count - kept);
    }
}
