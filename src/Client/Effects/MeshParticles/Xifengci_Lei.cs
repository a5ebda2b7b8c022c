using Engine.Rendering;
using Engine.Rendering.Particles;
using KX.Const;

namespace KX.Game;

/// <summary>The part of a player's model from which particles are emitted; <c>smdimport</c> for creatures, whose models have no parts.</summary>
public enum SkinEffShape
{
    smdimport = 0,
    body = 1,
    head = 2,
    hand = 3,
    leg = 4,
    foot = 5,
}

/// <summary>Emits particles from the skinned mesh of a character.</summary>
public class Xifengci_Lei : Behaviour, ITargetedEffect, IResettableEffect
{
    public SkinEffShape skinEffShape;

    private readonly List<ParticleSystem> particles = [];
    private Func<GameObject?>? body;

    public SkinnedMeshRenderer? skinnedMeshRenderer { get; set; }

    /// <summary>Emits particles from the mesh of the object that the callback returns. Calls it in each frame until there is a mesh.</summary>
    internal void EmitFrom(Func<GameObject?> body)
    {
        this.body = body;
        GameObject.SetActive(true);
    }

    public void Dispose() => (skinnedMeshRenderer, body) = (null, null);

    protected override void OnAdded() => GetComponentsInChildren(particles, includeInactive: true);

    protected override void OnEnable() => Show(null);

    protected override void OnFrame()
    {
        if (!skinnedMeshRenderer) skinnedMeshRenderer = body?.Invoke().OrNull()?.GetComponentInChildren<SkinnedMeshRenderer>(includeInactive: true);
        // The shape for creatures isn't shown on players.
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
