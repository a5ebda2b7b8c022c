namespace KX.Utility;

/// <summary>Deactivates objects that are only needed while a scene is edited.</summary>
public sealed class DisableInPlayMode : Behaviour
{
    protected override void OnAdded() => GameObject.SetActive(false);
}
