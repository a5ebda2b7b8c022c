using Engine.Graphics;
using Engine.Rendering;
using Framework;
using KX.Utility;

namespace KX.Game;

/// <summary>A slot of a character that shows one model, or none.</summary>
/// <param name="attach">Attaches the object of a model. Returns false if that fails; the model is then released.</param>
/// <param name="paint">Replaces the materials of a renderer by those that the model's description requests.</param>
internal sealed class ModelSlot<T>(ModelContext context, Func<T, bool> attach, Action<T, Renderer>? paint = null) : IDisposable where T : PrefabLoadTask
{
    private readonly List<Renderer> renderers = [];
    private readonly List<Material?[]> ownMaterials = [];
    private readonly ModelOtherMaterial others = new();
    private bool isHidden;

    public T? Shown { get; private set; }

    /// <summary>The model that is shown or being loaded; null for none.</summary>
    public T? Requested { get; private set; }

    public bool IsOnePiece => renderers.Count == 1;

    /// <summary>Requests another model; null for none. It appears when the load queue reaches it. Only the last request counts.</summary>
    public void Request(T? model)
    {
        Requested = model;
        if (model is null) context.Queue.PushAction(ClearUnwanted);
        else context.Queue.PushTask(model, IsStillWanted, Show);
    }

    /// <summary>Hides or shows the current model and all later ones.</summary>
    public void Hide(bool hidden)
    {
        isHidden = hidden;
        foreach (var renderer in renderers)
            if (renderer) renderer.GameObject.SetActive(!hidden);
    }

    /// <summary>Removes the model at once, and cancels the current request.</summary>
    public void Discard()
    {
        Requested = null;
        Clear();
    }

    /// <summary>Releases the model and the additional materials, since the character is destroyed.</summary>
    public void Dispose()
    {
        Discard();
        others.Dispose();
    }

    // ---- Materials -------------------------------------------------------------------------------------------

    /// <summary>Restores the model's original materials, and applies those that its description now requests.</summary>
    public void UpdateMaterials()
    {
        ReleaseMaterials();
        ApplyMaterials();
    }

    /// <summary>Adds a material to the current model and to all later ones, until <see cref="RemoveOtherMat"/>.</summary>
    /// <param name="matResPath">The asset path without ".mat".</param>
    public void AddOtherMat(string matResPath)
    {
        if (others.AddOtherMat(matResPath) is not { } material) return;
        foreach (var renderer in renderers) renderer.OrNull()?.AddMaterial(material);
    }

    public void RemoveOtherMat(string matResPath)
    {
        if (others.RemoveOtherMat(matResPath) is not { } material) return;
        foreach (var renderer in renderers) renderer.OrNull()?.RemoveMaterialByName(material.Name);
    }

    private void ApplyMaterials()
    {
        foreach (var renderer in renderers)
        {
            if (!renderer) continue;
            paint?.Invoke(Shown!, renderer);
            foreach (var other in others.Materials) renderer.AddMaterial(other);
            context.MaterialView.RegisterRenderer(renderer);
        }
    }

    private void ReleaseMaterials()
    {
        for (int i = 0; i < renderers.Count; i++)
        {
            if (!renderers[i]) continue;
            context.MaterialView.RestoreMaterial(renderers[i]);
            renderers[i].SharedMaterials = ownMaterials[i];
        }
    }

    // ---- Loading and removal ---------------------------------------------------------------------------------

    private void ClearUnwanted()
    {
        if (Requested is null) Clear();
    }

    private bool IsStillWanted(ITaskBody model) => ReferenceEquals(Requested, model);

    private void Show(ITaskBody loaded)
    {
        var model = (T)loaded;
        if (!IsStillWanted(model))
        {
            model.Destroy();
            return;
        }

        using var change = context.Callbacks.Begin();
        Clear();
        Shown = model;
        if (!model.modelObj || !attach(model))
        {
            Discard();
            return;
        }

        model.modelObj.AddComponent<NotPooled>();
        model.modelObj.GetComponentsInChildren(renderers, includeInactive: true);
        renderers.RemoveAll(static renderer => !renderer.Enabled || renderer.GetComponent<MeshRenderInfo>() is not { meshType: not MeshRType.None });
        foreach (var renderer in renderers) ownMaterials.Add(renderer.SharedMaterials);
        ApplyMaterials();
        if (isHidden) Hide(true);
    }

    private void Clear()
    {
        foreach (var renderer in renderers) context.MaterialView.UnregisterRenderer(renderer);
        renderers.Clear();
        ownMaterials.Clear();
        if (Shown is not { } old) return;
        Shown = null;
        // Effects that are attached to the old model end with it, and notify scripts.
        context.Callbacks.Raise(old.Destroy);
    }
}

/// <summary>Marks a model that must be destroyed instead of pooled: other components refer to its bones, and change its materials.</summary>
internal sealed class NotPooled : Component, IGameObjectPoolDontRecycle;
