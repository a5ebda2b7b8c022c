namespace KX.Utility;

/// <summary>Plays all particles and animations of an effect faster or slower.</summary>
public sealed class EffectVariableSpeed : Behaviour
{
    private readonly List<IPlayback> players = [];
    private float _speed = 1;

    public float speed
    {
        get => _speed;
        set => SetSpeed(value);
    }

    public void SetSpeed(float speed)
    {
        if (Mathx.Approximately(_speed, speed)) return;
        _speed = speed;
        if (players.Count == 0) GetComponentsInChildren(players, includeInactive: true);
        foreach (var player in players) player.Speed = speed;
    }
}
