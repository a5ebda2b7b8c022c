namespace Engine.Audio;

/// <summary>Lets a sound event be heard from its object for as long as it is active.</summary>
[Exposed]
public sealed class SoundSource : Behaviour
{
    private Sound? sound;

    [Exposed, Stored] public string Event { get; set; } = "";

    /// <summary>The banks may come later than the scene.</summary>
    protected internal override void OnFrame()
    {
        if (sound is not null || Sounds.Find(Event) is null) return;
        sound = Sounds.Create(Event);
        sound.AttachTo(Transform);
        sound.Start();
    }

    protected internal override void OnDisable()
    {
        sound?.Stop();
        sound = null;
    }
}
