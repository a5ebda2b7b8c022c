/*
 * Passes each real change of speed to the playbacks found in the object's hierarchy, inactive ones
 * included.
 */
namespace KX.Utility;

/// <summary>Plays all particles and animations of an effect faster or slower.</summary>
public sealed class EffectVariableSpeed : Behaviour
{
    private readonly List<IPlayback> players = [];
    private float current = 1;

    public float speed
    {
        get => current;
        set => SetSpeed(value);
    }

    public void SetSpeed(float speed)
    {
        if (Mathx.Approximately(current, speed)) return;
        current = speed;
        // Searches only while the list is empty, so playbacks added after a successful search
        // don't get the speed.
        if (players.Count == 0) GetComponentsInChildren(players, includeInactive: true);
        foreach (var player in players) player.Speed = speed;
    }
}
