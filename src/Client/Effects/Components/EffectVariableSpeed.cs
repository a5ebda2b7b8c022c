namespace KX.Utility;

/// <summary>Sets the playback speed of all particles and animations of an effect, until it is disabled.</summary>
public sealed class EffectVariableSpeed : Behaviour
{
    private readonly List<IPlayback> players = [];
    private readonly List<float> ownSpeeds = [];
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
        if (players.Count == 0)
        {
            GetComponentsInChildren(players, includeInactive: true);
            foreach (var player in players) ownSpeeds.Add(player.Speed);
        }

        foreach (var player in players) player.Speed = speed;
    }

    /// <summary>Restores the playback speeds of particles and animations for the next use of the effect.</summary>
    protected override void OnDisable()
    {
        for (int i = 0; i < players.Count; i++) players[i].Speed = ownSpeeds[i];
        players.Clear();
        ownSpeeds.Clear();
        current = 1;
    }
}
