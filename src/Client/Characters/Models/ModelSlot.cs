using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>A place on a figure that shows one model, or nothing.</summary>
/// <param name="attach">Hangs the object of a model where it belongs. False when there is no such place: then it goes back.</param>
public sealed class ModelSlot<T>(Figure figure, Func<T, bool> attach) where T : PrefabLoadTask
{
    private readonly List<Renderer> renderers = [];
    private readonly List<Material?[]> materials = [];
    private bool isHidden;

    public T? Shown { get; private set; }

    /// <summary>What is shown, or on its way.</summary>
    public T? Wanted { get; private set; }

    /// <summary>What the figure's looks work on: the renderers that say what they are.</summary>
    public IReadOnlyList<Renderer> Renderers => renderers;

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

    /// <summary>Gives the model back at once, as it came, and forgets what was wanted.</summary>
    public void Retire()
    {
        Wanted = null;
        Clear();
    }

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

        Clear();
        if (!model.modelObj || !Wear(model))
        {
            Retire();
            model.Destroy();
        }
    }

    private bool Wear(T model)
    {
        Shown = model;
        model.modelObj!.GetComponentsInChildren(renderers, includeInactive: true);
        renderers.RemoveAll(static renderer => !renderer.Enabled || renderer.GetComponent<MeshRenderInfo>() is not { meshType: not MeshRType.None });
        foreach (var renderer in renderers) materials.Add(renderer.SharedMaterials);
        if (!attach(model)) return false;
        foreach (var renderer in renderers) figure.Looks.RegisterRenderer(renderer);
        if (isHidden) Hide(true);
        return true;
    }

    private void Clear()
    {
        for (int i = 0; i < renderers.Count; i++)
        {
            if (!renderers[i]) continue;
            figure.Looks.UnregisterRenderer(renderers[i]);
            renderers[i].SharedMaterials = materials[i];
            renderers[i].GameObject.SetActive(true);
        }

        renderers.Clear();
        materials.Clear();
        Shown?.Destroy();
        Shown = null;
    }
}
