namespace Framework;

/// <summary>Finds the way between transforms, by names and up through the parents.</summary>
public static class TransformEx
{
    /// <summary>True for the parent itself and for everything below it.</summary>
    public static bool IsOrIsChildOf(this Transform transform, Transform parent) => transform.IsChildOf(parent);

    /// <summary>The names from a parent, or from the root, down to the transform; nothing for the root or the parent itself.</summary>
    public static string GetPath(this Transform? transform, Transform? parent = null)
    {
        if (!transform || transform.Parent is null || transform == parent) return "";
        string path = transform.GameObject.Name;
        for (var at = transform.Parent; at is not null && at != parent; at = at.Parent) path = $"{at.GameObject.Name}/{path}";
        return path;
    }

    /// <summary>Finds a part of what a path leads to: its transform, its object or a component.</summary>
    public static EngineObject? Find(this Transform? parent, string path, Type type)
    {
        var target = !parent ? null : path.Length == 0 ? parent : parent.Find(path);
        if (target is null || type == typeof(Transform)) return target;
        return type == typeof(GameObject) ? target.GameObject : target.GetComponent(type);
    }

    public static T? Find<T>(this Transform? parent, string path) where T : EngineObject => (T?)Find(parent, path, typeof(T));

    /// <summary>The transform itself or the first one below it that has a name, depth first.</summary>
    public static Transform? FindByName(this Transform parent, string name)
    {
        if (parent.GameObject.Name == name) return parent;
        for (int i = 0; i < parent.ChildCount; i++)
            if (FindByName(parent.GetChild(i), name) is { } found) return found;
        return null;
    }

    public static void LookAt(this Transform transform, float x, float y, float z) => transform.LookAt(new Vector3(x, y, z));
}
