using Engine.Animation;
using KX.Core;

namespace KX.Game;

/// <summary>What all model slots of one character share: the root object, the load queue, bones and materials.</summary>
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

    /// <summary>Defers callbacks to scripts, and the removal of models, until a change of the character is complete.</summary>
    public DeferredCallbacks Callbacks { get; init; } = new();

    /// <summary>Called when the skeleton and the parts of the body have been loaded, even if that has failed.</summary>
    public Action? SkeletonLoaded { get; set; }

    /// <summary>Called before the skeleton is removed.</summary>
    public Action? SkeletonUnload { get; set; }

    /// <summary>Attaches a loaded skeleton, and registers its bones, its animator and its spring bones.</summary>
    public void AttachSkeleton(GameObject skeleton)
    {
        AttachTo(skeleton.Transform, Root.Transform);
        skeleton.SetActive(true);
        Bones.Init(skeleton.Transform);
        AnimatorView.animatorController = skeleton.GetComponentInChildren<Animator>();
        var springs = new List<SpringBoneEx>();
        skeleton.GetComponentsInChildren(springs, includeInactive: true);
        Springs.AddBoneArray("physique", [.. springs]);
    }

    /// <summary>Calls <see cref="SkeletonUnload"/>, and unregisters the skeleton without destroying it.</summary>
    public void UnregisterSkeleton()
    {
        AnimatorView.DestroyAllModel();
        Springs.Clear();
        if (!Bones.skeletonRoot) return;
        Callbacks.Raise(() => SkeletonUnload?.Invoke());
        Callbacks.Raise(Bones.Clear);
    }

    /// <summary>Attaches an object to a parent, with the parent's position and rotation. Its local scale stays.</summary>
    public static void AttachTo(Transform piece, Transform parent)
    {
        piece.SetParent(parent, keepWorldPlacement: false);
        (piece.LocalPosition, piece.LocalRotation) = (default, Quaternion.Identity);
    }
}
