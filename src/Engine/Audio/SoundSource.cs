namespace Engine.Audio;

/// <summary>Lets a sound event be heard from its object for as long as it is active.</summary>
[Exposed]
public sealed class SoundSource : Behaviour
{
    /// <summary>Banks come later than the scene, but not by so many seconds.</summary>
    private const float Patience = 5;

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
            Hush();
        }
    } = "";

    /// <summary>The banks may come later than the scene.</summary>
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

    protected internal override void OnDisable() => Hush();

    private void Hush()
    {
        sound?.Stop();
        isHeard = false;
    }

    private void Wait()
    {
        if (waited > Patience || Sounds.Paths.Count == 0) return;
        waited += Time.UnscaledDeltaTime;
        if (waited > Patience) Log.Error($"{GameObject.Name} wants to be heard, but there is no sound event {Event}.");
    }
}
