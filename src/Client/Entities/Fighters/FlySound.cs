namespace KX.Entites;

/// <summary>The sound of somebody's wings: one for flight, one for haste.</summary>
internal sealed class FlySound(CombatEntity entity)
{
    private int flySoundId;

    /// <summary>Whether the sound is that of haste; null while there is none.</summary>
    private bool? isBoost;

    public string flySound { get; set; } = "";

    public string boostFlySound { get; set; } = "";

    /// <summary>Plays the one that belongs to how it flies now.</summary>
    public void Play()
    {
        if (isBoost == entity.isFlyBoost) return;
        Stop();
        isBoost = entity.isFlyBoost;
        string sound = entity.isFlyBoost ? boostFlySound : flySound;
        if (sound.Length > 0) flySoundId = entity.PlayAudioBind(sound, null, loop: false);
    }

    public void Stop()
    {
        if (flySoundId != 0) entity.StopAudioById(flySoundId);
        (flySoundId, isBoost) = (0, null);
    }
}
