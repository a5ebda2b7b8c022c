using Engine.Graphics;
using Engine.Rendering;
using Framework;
using KX.Utility;

namespace KX.Game;

/// <summary>A place on a figure that shows one model, or nothing.</summary>
/// <param name="attach">Hangs the object of a model where it belongs. False when there is no such place: then it goes back.</param>
/// <param name="paint">Gives it the materials that it shall have in place of its own.</param>
internal sealed class ModelSlot<T>(ModelContext figure, Func<T, bool> attach, Action<T, Renderer>? paint = null) : IDisposable where T : PrefabLoadTask
{
    private readonly List<Renderer> renderers = [];
    private readonly List<Material?[]> ownMaterials = [];
    private readonly ModelOtherMaterial others = new();
    private bool isHidden;

    public T? Shown { get; private set; }

    /// <summary>What is shown, or on its way.</summary>
    public T? Wanted { get; private set; }

    public bool IsOnePiece => renderers.Count == 1;

    /// <summary>Shows another model, or nothing, when its turn in the figure's queue comes. The last wish counts.</summary>
    public void Want(T? model)
    {
        Wanted = model;
        if (model is null) figure.Queue.PushAction(ClearUnwanted);
        else figure.Queue.PushTask(model, IsStillWanted, Show);
    }

    /// <summary>Holds for what comes later, too.</summary>
    public void Hide(bool hidden)
    {
        isHidden = hidden;
        foreach (var renderer in renderers)
            if (renderer) renderer.GameObject.SetActive(!hidden);
    }

    /// <summary>Lets the model go at once, and forgets what was wanted.</summary>
    public void Discard()
    {
        Wanted = null;
        Clear();
    }

    /// <summary>The figure is gone for good.</summary>
    public void Dispose()
    {
        Discard();
        others.Dispose();
    }

    // ---- Looks -----------------------------------------------------------------------------------------------

    /// <summary>Paints the model anew, since its description has changed.</summary>
    public void Repaint()
    {
        ReleaseMaterials();
        ApplyMaterials();
    }

    /// <summary>Lays a material over whatever is shown here from now on.</summary>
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
            figure.MaterialView.RegisterRenderer(renderer);
        }
    }

    private void ReleaseMaterials()
    {
        for (int i = 0; i < renderers.Count; i++)
        {
            if (!renderers[i]) continue;
            figure.MaterialView.RestoreMaterial(renderers[i]);
            renderers[i].SharedMaterials = ownMaterials[i];
        }
    }

    // ---- Coming and going ------------------------------------------------------------------------------------

    private void ClearUnwanted()
    {
        if (Wanted is null) Clear();
    }

    private bool IsStillWanted(ITaskBody model) => ReferenceEquals(Wanted, model);

    private void Show(ITaskBody loaded)
    {
        var model = (T)loaded;
        if (!IsStillWanted(model))
        {
            model.Destroy();
            return;
        }

        using var change = figure.Callbacks.Begin();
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
        foreach (var renderer in renderers) figure.MaterialView.UnregisterRenderer(renderer);
        renderers.Clear();
        ownMaterials.Clear();
        if (Shown is not { } old) return;
        Shown = null;
        // Effects that hang on it end with it, and scripts hear of that.
        figure.Callbacks.Raise(old.Destroy);
    }
}

/// <summary>Marks what a figure has shown. Others hold on to its bones and change how it looks, so nobody else gets it.</summary>
internal sealed class NotPooled : Component, IGameObjectPoolDontRecycle;
