namespace Engine.Audio;

/// <summary>Lets a sound event be heard from its object for as long as it is active.</summary>
[Exposed]
public sealed class SoundSource : Behaviour
{
    private Sound? sound;
    private bool isHeard;

    [Exposed, Stored] public string Event { get; set; } = "";

    /// <summary>The banks may come later than the scene.</summary>
    protected internal override void OnFrame()
    {
        if (isHeard || Sounds.Find(Event) is not { } found) return;
        isHeard = true;
        if (sound?.Event != found) sound = Sounds.Create(found);
        sound.AttachTo(Transform);
        sound.Start();
    }

    protected internal override void OnDisable()
    {
        sound?.Stop();
        isHeard = false;
    }
}
