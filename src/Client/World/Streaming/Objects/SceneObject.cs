namespace DynamicScene;

/// <summary>Whether a scene object is near the hero and shown.</summary>
public enum CreateFlag
{
    None = 0,

    /// <summary>Near the hero: found by the search for scene objects that is in progress.</summary>
    New = 1,

    /// <summary>Near the hero: found by the last completed search for scene objects.</summary>
    Old = 2,

    /// <summary>Too far from the hero, but not hidden yet.</summary>
    OutofBounds = 3,
}

/// <summary>Whether a scene object is queued to be shown or hidden.</summary>
public enum CreatingProcessFlag
{
    None = 0,
    IsPrepareCreate = 1,
    IsPrepareDestroy = 2,
}

/// <summary>An object of a level that is shown only near the hero.</summary>
public sealed class SceneObject(DynamicObjectInfo info)
{
    private static readonly Vector3 hiddenPosition = new(10000);

    private Action<SceneObject>? onLoaded;
    private Action<SceneObject>? onRelease;
    private bool isHidden;

    public DynamicObjectInfo TargetInfo => info;

    public CreateFlag Flag { get; set; }

    public CreatingProcessFlag ProcessFlag { get; set; }

    /// <summary>
    /// The number of searches that found the object still in range. Once out of range, objects with a higher weight are hidden first.
    /// </summary>
    public float Weight { get; set; }

    /// <summary>The pooled game object that shows this scene object; null while it is hidden. A change runs the load or release callback.</summary>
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

    /// <summary>Sets the callback that runs after the scene object has got its game object. Replaces the previous callback.</summary>
    public void RegisitOnLoaded(Action<SceneObject> callback) => onLoaded = callback;

    public void UnregisitOnLoaded() => onLoaded = null;

    /// <summary>Sets the callback that runs before the scene object loses its game object. Replaces the previous callback.</summary>
    public void RegisitOnReleased(Action<SceneObject> callback) => onRelease = callback;

    public void UnregisitOnReleased() => onRelease = null;

    /// <summary>Places the game object in the level and shows it. Null keeps the current parent.</summary>
    public void OnShow(Transform? parent)
    {
        if (LoadPrefab.OrNull() is not { } shown) return;
        shown.SetActive(false);
        if (parent) shown.Transform.SetParent(parent);
        shown.Transform.Position = isHidden ? hiddenPosition : info.position;
        shown.Transform.EulerAngles = info.rotation;
        shown.Transform.LocalScale = info.scale;
        shown.SetActive(true);
    }

    /// <summary>Sets whether the object is visible when the hero is near. To hide it, its game object is moved far away.</summary>
    public void SetActive(bool active)
    {
        isHidden = !active;
        if (LoadPrefab.OrNull() is { } shown) shown.Transform.Position = isHidden ? hiddenPosition : info.position;
    }
}
