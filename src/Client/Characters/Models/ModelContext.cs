using Engine.Animation;
using KX.Core;

namespace KX.Game;

/// <summary>What all places of one figure share: where it hangs, the queue that loads it, its bones and its looks.</summary>
internal sealed class ModelContext
{
    public ModelContext(GameObject root)
    {
        Root = root;
        Queue = root.GetOrAddComponent<TaskQueuedScheduler>();
        Bones = root.GetOrAddComponent<SkeletonView>();
        MaterialView = root.GetOrAddComponent<CommonShaderView>();
        AnimatorView = root.GetOrAddComponent<AnimatorLoader>();
        AnimatorView.Initialize();
        Springs = root.GetOrAddComponent<SpringBoneContainer>();
    }

    public GameObject Root { get; }

    public TaskQueuedScheduler Queue { get; }

    public SkeletonView Bones { get; }

    public CommonShaderView MaterialView { get; }

    public AnimatorLoader AnimatorView { get; }

    public SpringBoneContainer Springs { get; }

    /// <summary>Raises what scripts may hear, and with it returns models to their pools, when a change of the figure is complete.</summary>
    public DeferredCallbacks Callbacks { get; init; } = new();

    /// <summary>Its skeleton is there, or was to be there by now.</summary>
    public Action? SkeletonLoaded { get; set; }

    /// <summary>Its skeleton is about to go.</summary>
    public Action? SkeletonUnload { get; set; }

    /// <summary>Stands on a skeleton from now on.</summary>
    public void TakeSkeleton(GameObject skeleton)
    {
        Hang(skeleton.Transform, Root.Transform);
        skeleton.SetActive(true);
        Bones.Init(skeleton.Transform);
        AnimatorView.animatorController = skeleton.GetComponentInChildren<Animator>();
        var springs = new List<SpringBoneEx>();
        skeleton.GetComponentsInChildren(springs, includeInactive: true);
        Springs.AddBoneArray("physique", [.. springs]);
    }

    /// <summary>Lets go of its skeleton, if it has one.</summary>
    public void LeaveSkeleton()
    {
        AnimatorView.DestroyAllModel();
        Springs.Clear();
        if (!Bones.skeletonRoot) return;
        Callbacks.Raise(() => SkeletonUnload?.Invoke());
        Callbacks.Raise(Bones.Clear);
    }

    /// <summary>Puts something where its new parent is, in the size that it has by itself.</summary>
    public static void Hang(Transform piece, Transform parent)
    {
        piece.SetParent(parent, keepWorldPlacement: false);
        (piece.LocalPosition, piece.LocalRotation) = (default, Quaternion.Identity);
    }
}
