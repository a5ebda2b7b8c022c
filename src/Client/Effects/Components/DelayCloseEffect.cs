using Engine.Rendering;

namespace KX.Game;

/// <summary>Delays the end of an effect: its models disappear at once, but particles and trails play on for <see cref="delayCloseTime"/>.</summary>
public class DelayCloseEffect : Behaviour
{
    private readonly List<MeshRenderer> meshRenderers = [];

    /// <summary>The objects that <see cref="CloseMesh"/> has hidden, which are shown again for the next use.</summary>
    private readonly List<GameObject> hidden = [];

    /// <summary>The renderer on this object, if <see cref="CloseMesh"/> has hidden it.</summary>
    private MeshRenderer? hiddenHere;

    /// <summary>Seconds from the end of the effect for which particles and trails continue.</summary>
    [Stored] public float delayCloseTime { get; set; } = 1;

    /// <summary>Whether a looping effect ends after <see cref="delayCloseTime"/>, too. Otherwise it plays on until it is stopped again.</summary>
    [Stored] public bool delayInnoreLoop { get; set; } = true;

    public bool IsSetDelay { get; private set; }

    public void CloseMesh()
    {
        // For an inactive effect, nothing would show them again before its next use.
        if (!IsActiveAndEnabled) return;
        IsSetDelay = true;
        foreach (var renderer in meshRenderers)
        {
            if (!renderer || !renderer.GameObject.ActiveSelf) continue;
            if (renderer.GameObject == GameObject)
            {
                // Deactivating this object would end the whole effect.
                if (renderer.Enabled) hiddenHere = renderer;
                renderer.Enabled = false;
                continue;
            }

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
        if (hiddenHere) hiddenHere.Enabled = true;
        hiddenHere = null;
    }
}
