using Places = KX.Utility.TransformEx;

namespace Framework;

/// <summary>Finds transforms by name or path, returns their paths, and reads and sets their positions, rotations and scales.</summary>
public static class TransformEx
{
    /// <summary>Whether the transform is the parent itself or a descendant of it.</summary>
    public static bool IsOrIsChildOf(this Transform transform, Transform parent) => transform.IsChildOf(parent);

    /// <summary>
    /// Returns the path from a parent down to the transform: the names below the parent, separated by slashes. Empty for the parent itself and for a
    /// transform without a parent.
    /// </summary>
    /// <param name="parent">Null to begin the path with the name of the root.</param>
    public static string GetPath(this Transform? transform, Transform? parent = null)
    {
        if (!transform || transform.Parent is null || transform == parent) return "";
        string path = transform.GameObject.Name;
        for (var at = transform.Parent; at is not null && at != parent; at = at.Parent) path = $"{at.GameObject.Name}/{path}";
        return path;
    }

    /// <summary>Returns the transform, game object or component, as the type asks for, at a path below a parent; null if there is none.</summary>
    public static EngineObject? Find(this Transform? parent, string path, Type type)
    {
        var target = !parent ? null : path.Length == 0 ? parent : parent.Find(path);
        if (target is null || type == typeof(Transform)) return target;
        return type == typeof(GameObject) ? target.GameObject : target.GetComponent(type);
    }

    public static T? Find<T>(this Transform? parent, string path) where T : EngineObject => (T?)Find(parent, path, typeof(T));

    /// <summary>Returns the transform itself or its first descendant with a name, depth first; null if there is none.</summary>
    public static Transform? FindByName(this Transform parent, string name)
    {
        if (parent.GameObject.Name == name) return parent;
        for (int i = 0; i < parent.ChildCount; i++)
            if (FindByName(parent.GetChild(i), name) is { } found) return found;
        return null;
    }

    public static void LookAt(this Transform transform, float x, float y, float z) => transform.LookAt(new Vector3(x, y, z));

    // ---- Members of KX.Utility.TransformEx, for code that uses only this namespace -----------------------------

    public static void SetLocalPosition(Transform? transform, float x, float y, float z) => Places.SetLocalPosition(transform, x, y, z);

    public static void GetLocalPosition(Transform? transform, out float x, out float y, out float z) => Places.GetLocalPosition(transform, out x, out y, out z);

    public static void SetPosition(Transform? transform, float x, float y, float z) => Places.SetPosition(transform, x, y, z);

    public static void GetPosition(Transform? transform, out float x, out float y, out float z) => Places.GetPosition(transform, out x, out y, out z);

    public static void SetLocalRotation(Transform? transform, float x, float y, float z, float w) => Places.SetLocalRotation(transform, x, y, z, w);

    public static void SetLocalEulerAngles(Transform? transform, float x, float y, float z) => Places.SetLocalEulerAngles(transform, x, y, z);

    public static void GetLocalEulerAngles(Transform? transform, out float x, out float y, out float z) => Places.GetLocalEulerAngles(transform, out x, out y, out z);

    public static void SetEulerAngles(Transform? transform, float x, float y, float z) => Places.SetEulerAngles(transform, x, y, z);

    public static void GetEulerAngles(Transform? transform, out float x, out float y, out float z) => Places.GetEulerAngles(transform, out x, out y, out z);

    public static void SetLocalScale(Transform? transform, float x, float y, float z) => Places.SetLocalScale(transform, x, y, z);

    public static void SetLocalScale(Transform? transform, float scale) => Places.SetLocalScale(transform, scale);

    public static void GetLocalScale(Transform? transform, out float x, out float y, out float z) => Places.GetLocalScale(transform, out x, out y, out z);

    public static void GetLossyScale(Transform? transform, out float x, out float y, out float z) => Places.GetLossyScale(transform, out x, out y, out z);
}
