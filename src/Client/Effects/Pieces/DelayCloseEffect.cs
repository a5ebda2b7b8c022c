using Engine.Rendering;

namespace KX.Game;

/// <summary>Lets an effect end softly: its models vanish at once, its particles and trails are seen to their end.</summary>
public class DelayCloseEffect : Behaviour
{
    private readonly List<MeshRenderer> meshRenderers = [];

    /// <summary>Seconds that are left to the rest.</summary>
    [Stored] public float delayCloseTime { get; set; } = 1;

    /// <summary>Also ends an effect that would go on for ever.</summary>
    [Stored] public bool delayInnoreLoop { get; set; } = true;

    public bool IsSetDelay { get; private set; }

    public void CloseMesh()
    {
        IsSetDelay = true;
        ShowMeshes(false);
    }

    protected override void OnAdded() => GetComponentsInChildren(meshRenderers, includeInactive: true);

    protected override void OnEnable()
    {
        IsSetDelay = false;
        ShowMeshes(true);
    }

    protected override void OnDisable() => IsSetDelay = false;

    private void ShowMeshes(bool shown)
    {
        foreach (var renderer in meshRenderers)
            if (renderer) renderer.GameObject.SetActive(shown);
    }
}
