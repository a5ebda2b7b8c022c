using Engine.Rendering;

namespace KX.Game;

/// <summary>Lets an effect end softly: its models vanish at once, its particles and trails are seen to their end.</summary>
public class DelayCloseEffect : Behaviour
{
    private readonly List<MeshRenderer> meshRenderers = [];

    /// <summary>What was seen when it began to vanish.</summary>
    private readonly List<GameObject> hidden = [];

    /// <summary>Seconds that are left to the rest.</summary>
    [Stored] public float delayCloseTime { get; set; } = 1;

    /// <summary>Also ends an effect that would go on for ever.</summary>
    [Stored] public bool delayInnoreLoop { get; set; } = true;

    public bool IsSetDelay { get; private set; }

    public void CloseMesh()
    {
        // If the effect is hidden by now, nothing would bring them back for its next play.
        if (!IsActiveAndEnabled) return;
        IsSetDelay = true;
        foreach (var renderer in meshRenderers)
        {
            if (!renderer || !renderer.GameObject.ActiveSelf) continue;
            hidden.Add(renderer.GameObject);
            renderer.GameObject.SetActive(false);
        }
    }

    protected override void OnAdded() => GetComponentsInChildren(meshRenderers, includeInactive: true);

    protected override void OnDisable()
    {
        IsSetDelay = false;
        foreach (var piece in hidden)
            if (piece) piece.SetActive(true);
        hidden.Clear();
    }
}
