namespace DynamicScene;

/// <summary>Where a thing is in its coming and going.</summary>
public enum CreateFlag
{
    None = 0,

    /// <summary>Seen by the refresh that goes on.</summary>
    New = 1,

    /// <summary>Seen by an earlier one.</summary>
    Old = 2,

    /// <summary>Left behind, but still there.</summary>
    OutofBounds = 3,
}

/// <summary>What is to happen to a thing when its turn comes.</summary>
public enum CreatingProcessFlag
{
    None = 0,
    IsPrepareCreate = 1,
    IsPrepareDestroy = 2,
}

/// <summary>One thing of a level that comes and goes with the hero.</summary>
public sealed class SceneObject(DynamicObjectInfo info)
{
    private static readonly Vector3 elsewhere = new(10000);

    private Action<SceneObject>? onLoaded;
    private Action<SceneObject>? onRelease;
    private bool isHidden;

    public DynamicObjectInfo TargetInfo => info;

    public CreateFlag Flag { get; set; }

    public CreatingProcessFlag ProcessFlag { get; set; }

    /// <summary>How often it was seen again since it came.</summary>
    public float Weight { get; set; }

    /// <summary>What stands for it in the scene; null while it is not there.</summary>
    public GameObject? LoadPrefab
    {
        get;
        set
        {
            if (ReferenceEquals(field, value)) return;
            if (!value) onRelease?.Invoke(this);
            field = value;
            if (value) onLoaded?.Invoke(this);
        }
    }

    /// <summary>Who hears that it has come. There is one.</summary>
    public void RegisitOnLoaded(Action<SceneObject> callback) => onLoaded = callback;

    public void UnregisitOnLoaded() => onLoaded = null;

    /// <summary>Who hears that it goes. There is one.</summary>
    public void RegisitOnReleased(Action<SceneObject> callback) => onRelease = callback;

    public void UnregisitOnReleased() => onRelease = null;

    /// <summary>Puts what stands for it at its place.</summary>
    public void OnShow(Transform? parent)
    {
        if (LoadPrefab.OrNull() is not { } shown) return;
        shown.SetActive(false);
        if (parent) shown.Transform.SetParent(parent);
        shown.Transform.Position = isHidden ? elsewhere : info.position;
        shown.Transform.EulerAngles = info.rotation;
        shown.Transform.LocalScale = info.scale;
        shown.SetActive(true);
    }

    /// <summary>Takes it out of sight, or brings it back, wherever the hero is.</summary>
    public void SetActive(bool active)
    {
        isHidden = !active;
        if (LoadPrefab.OrNull() is { } shown) shown.Transform.Position = isHidden ? elsewhere : info.position;
    }
}
