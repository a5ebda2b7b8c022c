namespace KX.Utility;

/// <summary>Hides what only helps to build a scene.</summary>
public sealed class DisableInPlayMode : Behaviour
{
    protected override void OnAdded() => GameObject.SetActive(false);
}
