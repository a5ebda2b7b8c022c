namespace KX.Entites;

/// <summary>The sound of an entity's wings: one for normal flight, one for boosted flight.</summary>
internal sealed class FlySound(CombatEntity entity)
{
    private int flySoundId;

    /// <summary>Whether the last sound was that of boosted flight; null if there was none since <see cref="Stop"/>.</summary>
    private bool? isBoost;

    public string flySound { get; set; } = "";

    public string boostFlySound { get; set; } = "";

    /// <summary>Plays the sound of normal or boosted flight: once, until that changes or <see cref="Stop"/> is called.</summary>
    public void Play()
    {
        // If both sounds are the same, it doesn't start again.
        bool boosts = entity.isFlyBoost && boostFlySound != flySound;
        if (isBoost == boosts) return;
        Stop();
        isBoost = boosts;
        string sound = boosts ? boostFlySound : flySound;
        if (sound.Length > 0) flySoundId = entity.PlayAudioBind(sound, null, loop: false);
    }

    public void Stop()
    {
        if (flySoundId != 0) entity.audioView.OrNull()?.FadeOut(flySoundId);
        (flySoundId, isBoost) = (0, null);
    }
}
