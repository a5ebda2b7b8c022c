namespace KX.Game;

/// <summary>Sets the playback speed of the active animations and particles on its object and below, each time it is enabled.</summary>
public class EffectSpeedCtrl : Behaviour
{
    public float speed = 1;

    private readonly List<IPlayback> players = [];

    protected override void OnAdded() => GetComponentsInChildren(players);

    protected override void OnEnable()
    {
        foreach (var player in players) player.Speed = speed;
    }
}
