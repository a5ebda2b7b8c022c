using Engine.Rendering;

namespace KX.Game;

/// <summary>A place on a figure that shows one model, or nothing.</summary>
/// <param name="attach">Hangs the object of a model where it belongs. False when there is no such place: then it goes back.</param>
public sealed class ModelSlot<T>(Figure figure, Func<T, bool> attach) where T : PrefabLoadTask
{
    private readonly List<Renderer> renderers = [];
    private T? wanted;
    private bool isHidden;

    public T? Shown { get; private set; }

    /// <summary>What the figure's looks work on: the renderers that say what they are.</summary>
    public IReadOnlyList<Renderer> Renderers => renderers;

    /// <summary>Shows another model, or nothing, when its turn in the figure's queue comes. The last wish counts.</summary>
    public void Want(T? model)
    {
        wanted = model;
        if (model is null) figure.Queue.PushAction(RetireUnwanted);
        else figure.Queue.PushTask(model, IsStillWanted, Show);
    }

    /// <summary>Holds for what comes later, too.</summary>
    public void Hide(bool hidden)
    {
        isHidden = hidden;
        foreach (var renderer in renderers)
            if (renderer) renderer.GameObject.SetActive(!hidden);
    }

    /// <summary>Gives the model back at once, as it came.</summary>
    public void Retire()
    {
        foreach (var renderer in renderers)
        {
            if (!renderer) continue;
            figure.Looks.UnregisterRenderer(renderer);
            renderer.GameObject.SetActive(true);
        }

        renderers.Clear();
        Shown?.Destroy();
        Shown = null;
    }

    private void RetireUnwanted()
    {
        if (wanted is null) Retire();
    }

    private bool IsStillWanted(ITaskBody model) => ReferenceEquals(wanted, model);

    private void Show(ITaskBody loaded)
    {
        var model = (T)loaded;
        if (IsStillWanted(model)) Retire();
        if (!IsStillWanted(model) || !model.modelObj || !attach(model))
        {
            model.Destroy();
            return;
        }

        Shown = model;
        model.modelObj.GetComponentsInChildren(renderers, includeInactive: true);
        renderers.RemoveAll(static renderer => !renderer.Enabled || renderer.GetComponent<MeshRenderInfo>() is not { meshType: not MeshRType.None });
        foreach (var renderer in renderers) figure.Looks.RegisterRenderer(renderer);
        if (isHidden) Hide(true);
    }
}
