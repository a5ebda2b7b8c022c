namespace KX.Utility;

/// <summary>Deactivates its object as soon as the game loads it, since it is only needed while the scene is edited.</summary>
public sealed class DisableInPlayMode : Behaviour
{
    protected override void OnAdded() => GameObject.SetActive(false);
}
