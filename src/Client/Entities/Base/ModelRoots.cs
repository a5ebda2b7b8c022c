using KX.Core;
using KX.Game;
using KX.Utility;

namespace KX.Entites;

/// <summary>Creates and copies the root objects of models.</summary>
internal static class ModelRoots
{
    private const string Name = "ModelRoot";

    private static readonly Type[] modelRootComponents =
        [typeof(ModelView), typeof(TaskQueuedScheduler), typeof(SkeletonView), typeof(CommonShaderView), typeof(AnimatorLoader)];

    public static ModelView Create(Transform agent, int layer)
    {
        var root = new GameObject(Name, modelRootComponents) { Layer = layer };
        root.Transform.SetParent(agent, keepWorldPlacement: false);
        return root.GetComponent<ModelView>()!;
    }

    /// <summary>Copies a model as a child of another transform, without its <see cref="View"/> components: they would also handle messages.</summary>
    public static Transform Copy(Transform modelRoot, Transform parent, int layer)
    {
        var copy = GameObject.InstantiateAsleep(modelRoot.GameObject, parent);
        var views = new List<View>();
        copy.GetComponentsInChildren(views, includeInactive: true);
        foreach (var view in views) EngineObject.DestroyNow(view);
        copy.Transform.ChangeLayersRecursively(layer);
        copy.SetActive(true);
        return copy.Transform;
    }
}
