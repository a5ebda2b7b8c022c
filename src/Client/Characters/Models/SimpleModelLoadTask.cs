using KX.Manager;

namespace KX.Game;

/// <summary>Loads a model in one piece, such as a creature.</summary>
public sealed class SimpleModelLoadTask(ModelDescription model) : PrefabLoadTask(PathOf(model), NameOf(model), null)
{
    /// <summary>The description to show. May be replaced by one with the same model and other materials.</summary>
    internal ModelDescription Model { get; set; } = model;

    public override string ToString() => $"modelLoadTask {{ modelId={Model.modelId} subId={Model.modelSubId} }}";

    private static string PathOf(ModelDescription model) => model.isItem
        ? $"Item/{model.modelId}/prefabs/{NameOf(model)}.prefab"
        : $"character/{(model.physiqueId != 0 ? model.physiqueId : model.modelId)}/prefabs/{NameOf(model)}.prefab";

    private static string NameOf(ModelDescription model)
    {
        if (model is { isUI: true, physiqueId: not 0 })
            return $"{model.physiqueId}_{model.modelId}_{RenderManager.getResModelKey(model.key)}_ui";
        return $"{model.modelId}{(model.isItem ? "" : "_skeleton")}{(model.isUI ? "_ui" : "")}";
    }
}
