using Engine.Rendering;

namespace Engine.Audio;

/// <summary>Everything that can be heard. Without a sound device all of it runs just the same, in silence.</summary>
[Exposed]
public static class Sounds
{
    private const string MasterPath = "bus:/";

    private static readonly Dictionary<string, SoundEvent> events = new(StringComparer.OrdinalIgnoreCase);
    private static readonly Dictionary<string, SoundBus> buses = new(StringComparer.OrdinalIgnoreCase) { [MasterPath] = new SoundBus(MasterPath, null) };
    private static readonly List<Sound> playing = [];

    static Sounds() => GameLoop.Add(FramePhase.BeforeRender, Update);

    // ---- Events ----------------------------------------------------------------------------------------------

    /// <summary>Makes the events of a bank known. Of two with the same path the later one holds.</summary>
    [Exposed]
    public static void Add(SoundBank bank)
    {
        // Whoever brings sounds will want to hear them, and then nothing should have to wait for the device.
        Mixer.Start();
        foreach (var one in bank.Events) events[one.Path] = one;
    }

    [Exposed]
    public static void Remove(SoundBank bank)
    {
        foreach (var one in bank.Events)
            if (events.GetValueOrDefault(one.Path) == one) events.Remove(one.Path);
    }

    /// <summary>The event of a path, or null.</summary>
    public static SoundEvent? Find(string path) => events.GetValueOrDefault(path);

    /// <summary>The paths of all events that are known.</summary>
    public static IReadOnlyCollection<string> Paths => events.Keys;

    /// <summary>A sound of an event, ready to start. Throws a <see cref="SoundMissingException"/> when no bank has the event.</summary>
    public static Sound Create(string path) => new(Find(path) ?? throw new SoundMissingException(path));

    /// <summary>A sound of an event that belongs to no bank, ready to start.</summary>
    public static Sound Create(SoundEvent one) => new(one);

    /// <summary>Plays an event once at a place. An unknown one is logged.</summary>
    [Exposed]
    public static void PlayOnce(string path, Vector3 position = default)
    {
        if (Find(path) is not { } found)
        {
            Log.Error($"There is no sound event {path}.");
            return;
        }

        var sound = new Sound(found) { Position = position };
        sound.Start();
        sound.Release();
    }

    /// <summary>The bus of a path. It is there as soon as somebody asks for it.</summary>
    [Exposed]
    public static SoundBus GetBus(string path)
    {
        if (buses.TryGetValue(path, out var bus)) return bus;
        int slash = path.LastIndexOf('/');
        var parent = GetBus(slash < MasterPath.Length ? MasterPath : path[..slash]);
        return buses[path] = new SoundBus(path, parent);
    }

    // ---- Each frame ------------------------------------------------------------------------------------------

    internal static IReadOnlyList<Sound> Playing => playing;

    /// <summary>One that was stopped and started again within a frame is still there.</summary>
    internal static void Join(Sound sound)
    {
        if (!playing.Contains(sound)) playing.Add(sound);
    }

    private static void Update()
    {
        if (playing.Count == 0) return;
        foreach (var bus in buses.Values) bus.Level = 1;
        for (int i = 0; i < playing.Count; i++) playing[i].TurnBusesDown();
        // Where nobody has ears, one hears what one sees.
        var ear = (SoundListener.Current.OrNull() ?? (Behaviour?)Camera.Main)?.Transform;
        int kept = 0;
        for (int i = 0; i < playing.Count; i++)
        {
            playing[i].Update(Time.UnscaledDeltaTime, ear);
            if (playing[i].State != SoundState.Stopped) playing[kept++] = playing[i];
        }

        playing.RemoveRange(kept, playing.Count - kept);
    }
}
