namespace KX.Entites;

/// <summary>The sound of somebody's wings: one for flight, one for haste.</summary>
internal sealed class FlySound(CombatEntity entity)
{
    private int flySoundId;

    public string flySound { get; set; } = "";

    public string boostFlySound { get; set; } = "";

    /// <summary>Plays the one that belongs to how it flies now.</summary>
    public void Play()
    {
    }

    public void Stop()
    {
        if (flySoundId != 0) entity.StopAudioById(flySoundId);
        flySoundId = 0;
    }
}
