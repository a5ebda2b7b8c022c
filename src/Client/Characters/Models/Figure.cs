namespace KX.Game;

/// <summary>What all places of one figure share: where it hangs, the queue that loads it, its bones and its looks.</summary>
public sealed class Figure(GameObject root)
{
    public GameObject Root { get; } = root;

    public TaskQueuedScheduler Queue { get; } = root.GetOrAddComponent<TaskQueuedScheduler>();

    public SkeletonView Bones { get; } = root.GetOrAddComponent<SkeletonView>();

    public CommonShaderView Looks { get; } = root.GetOrAddComponent<CommonShaderView>();

    /// <summary>Its skeleton is there, or was to be there by now.</summary>
    public Action? SkeletonLoaded { get; set; }

    /// <summary>Its skeleton is about to go.</summary>
    public Action? SkeletonUnload { get; set; }
}
