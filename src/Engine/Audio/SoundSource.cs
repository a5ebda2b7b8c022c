namespace Engine.Audio;

/// <summary>Plays a sound event at the position of its object while it is active.</summary>
[Exposed]
public sealed class SoundSource : Behaviour
{
    /// <summary>The seconds to wait for the event's sound bank before an error is logged. Time without any loaded bank doesn't count.</summary>
    private const float Timeout = 5;

    private Sound? sound;
    private bool isHeard;
    private double waited;

    [Exposed, Stored]
    public string Event
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            waited = 0;
            FadeOutAndStop();
        }
    } = "";

    /// <summary>Starts the sound once its bank is loaded, or logs an error after <see cref="Timeout"/>.</summary>
    protected internal override void OnFrame()
    {
        if (isHeard) return;
        if (Sounds.Find(Event) is not { } found)
        {
            Wait();
            return;
        }

        isHeard = true;
        if (sound?.Event != found) sound = Sounds.Create(found);
        sound.AttachTo(Transform);
        sound.Start();
    }

    protected internal override void OnDisable() => FadeOutAndStop();

    private void FadeOutAndStop()
    {
        sound?.Stop();
        isHeard = false;
    }

    private void Wait()
    {
        if (waited > Timeout || Sounds.Paths.Count == 0) return;
        waited += Time.UnscaledDeltaTime;
        if (waited > Timeout) Log.Error($"{GameObject.Name} can't play its sound: there is no sound event {Event}.");
    }
}
