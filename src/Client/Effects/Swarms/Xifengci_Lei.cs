using Engine.Rendering;
using Engine.Rendering.Particles;
using KX.Const;

namespace KX.Game;

/// <summary>Which part of a figure particles rise from.</summary>
public enum SkinEffShape
{
    smdimport = 0,
    body = 1,
    head = 2,
    hand = 3,
    leg = 4,
    foot = 5,
}

/// <summary>Lets particles rise from the skin of a figure, which gives it the mesh.</summary>
public class Xifengci_Lei : Behaviour, ITargetedEffect, IResettableEffect
{
    public SkinEffShape skinEffShape;

    private readonly List<ParticleSystem> particles = [];
    private Func<GameObject?>? body;

    public SkinnedMeshRenderer? skinnedMeshRenderer { get; set; }

    /// <summary>Rises from whatever somebody wears by then.</summary>
    internal void RiseFrom(Func<GameObject?> body)
    {
        this.body = body;
        GameObject.SetActive(true);
    }

    public void Dispose() => (skinnedMeshRenderer, body) = (null, null);

    protected override void OnAdded() => GetComponentsInChildren(particles, includeInactive: true);

    protected override void OnEnable() => Show(null);

    protected override void OnFrame()
    {
        // What is made for creatures is never seen on people.
        if (!skinnedMeshRenderer) skinnedMeshRenderer = body?.Invoke().OrNull()?.GetComponentInChildren<SkinnedMeshRenderer>(includeInactive: true);
        bool fits = skinEffShape != SkinEffShape.smdimport || GameObject.Layer is not (LayerDefine.LAYER_MAIN_PLAYER or LayerDefine.LAYER_PLAYER);
        Show(fits ? skinnedMeshRenderer : null);
    }

    void IResettableEffect.ResetState() => Dispose();

    protected override void OnDisable() => IResettableEffect.OnDisabled(this);

    private void Show(SkinnedMeshRenderer? skin)
    {
        foreach (var particle in particles)
        {
            (particle.Shape.Source, particle.Shape.Skin) = (ParticleSource.Skin, skin);
            particle.Enabled = skin;
        }
    }
}
