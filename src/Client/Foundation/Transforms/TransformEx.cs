using Engine.UI;

namespace KX.Utility;

/// <summary>Reads and sets transforms as single numbers, so that scripts allocate no vectors, and searches and changes their hierarchy.</summary>
/// <remarks>Scripts may pass a missing or destroyed transform: nothing is set, and all numbers read as 0.</remarks>
[Exposed]
public static class TransformEx
{
    // ---- Relative to the parent ------------------------------------------------------------------------------

    [Exposed]
    public static void SetLocalPosition(this Transform? trans, float x, float y, float z)
    {
        if (trans) trans.LocalPosition = new Vector3(x, y, z);
    }

    [Exposed]
    public static void GetLocalPosition(this Transform? trans, out float x, out float y, out float z) =>
        Split(trans ? trans.LocalPosition : default, out x, out y, out z);

    [Exposed]
    public static void SetLocalRotation(this Transform? trans, float x, float y, float z, float w)
    {
        if (trans) trans.LocalRotation = new Quaternion(x, y, z, w);
    }

    [Exposed]
    public static void SetLocalEulerAngles(this Transform? trans, float x, float y, float z)
    {
        if (trans) trans.LocalEulerAngles = new Vector3(x, y, z);
    }

    [Exposed]
    public static void GetLocalEulerAngles(this Transform? trans, out float x, out float y, out float z) =>
        Split(trans ? trans.LocalEulerAngles : default, out x, out y, out z);

    [Exposed]
    public static void SetLocalScale(this Transform? trans, float x, float y, float z)
    {
        if (trans) trans.LocalScale = new Vector3(x, y, z);
    }

    [Exposed] public static void SetLocalScale(this Transform? trans, float scale) => SetLocalScale(trans, scale, scale, scale);

    [Exposed]
    public static void GetLocalScale(this Transform? trans, out float x, out float y, out float z) =>
        Split(trans ? trans.LocalScale : default, out x, out y, out z);

    /// <summary>Resets position, rotation and scale to those of the parent.</summary>
    [Exposed]
    public static void ResetValue(this Transform? trans)
    {
        if (!trans) return;
        trans.LocalPosition = Vector3.Zero;
        trans.LocalRotation = Quaternion.Identity;
        trans.LocalScale = Vector3.One;
    }

    // ---- In the world ----------------------------------------------------------------------------------------

    [Exposed]
    public static void SetPosition(this Transform? trans, float x, float y, float z)
    {
        if (trans) trans.Position = new Vector3(x, y, z);
    }

    [Exposed]
    public static void GetPosition(this Transform? trans, out float x, out float y, out float z) =>
        Split(trans ? trans.Position : default, out x, out y, out z);

    [Exposed]
    public static void SetEulerAngles(this Transform? trans, float x, float y, float z)
    {
        if (trans) trans.EulerAngles = new Vector3(x, y, z);
    }

    [Exposed]
    public static void GetEulerAngles(this Transform? trans, out float x, out float y, out float z) =>
        Split(trans ? trans.EulerAngles : default, out x, out y, out z);

    [Exposed]
    public static void GetLossyScale(this Transform? trans, out float x, out float y, out float z) =>
        Split(trans ? trans.WorldScale : default, out x, out y, out z);

    /// <summary>Turns the object to face a point in the world.</summary>
    [Exposed]
    public static void LookAtPos(this Transform? trans, float x, float y, float z)
    {
        if (trans) trans.LookAt(new Vector3(x, y, z));
    }

    /// <summary>Sets the size delta of a UI rectangle, which is its size relative to its anchors. Ignores other transforms.</summary>
    [Exposed] public static void SetSizeDelta(this Transform? trans, float x, float y) => RectTransformEx.SetSizeDelta(trans as RectTransform, x, y);

    [Exposed]
    public static void GetSizeDelta(this Transform? trans, out float x, out float y) =>
        RectTransformEx.GetSizeDelta(trans as RectTransform, out x, out y);

    // ---- Descendants -----------------------------------------------------------------------------------------

    /// <summary>
    /// Returns a descendant with a name; null if there is none. Searches depth first, except that a child's next sibling comes before the child's
    /// descendants.
    /// </summary>
    [Exposed]
    public static Transform? FindRecursive(this Transform? root, string name)
    {
        if (!root) return null;
        Transform? below = null;
        for (int i = 0; i < root.ChildCount; i++)
        {
            var child = root.GetChild(i);
            if (child.GameObject.Name == name) return child;
            if (below is not null) return below;
            below = FindRecursive(child, name);
        }

        return below;
    }

    /// <summary>
    /// Returns the given object or its first descendant with a name, depth first; null if there is none. Skips inactive objects with all below them.
    /// </summary>
    [Exposed]
    public static GameObject? GetChildGameObject(this GameObject? fromGameObject, string withName)
    {
        if (!fromGameObject || !fromGameObject.ActiveSelf) return null;
        if (fromGameObject.Name == withName) return fromGameObject;
        var trans = fromGameObject.Transform;
        for (int i = 0; i < trans.ChildCount; i++)
            if (GetChildGameObject(trans.GetChild(i).GameObject, withName) is { } found) return found;
        return null;
    }

    [Exposed]
    public static void ChangeLayersRecursively(this Transform? trans, int layer)
    {
        if (!trans) return;
        trans.GameObject.Layer = layer;
        for (int i = 0; i < trans.ChildCount; i++) ChangeLayersRecursively(trans.GetChild(i), layer);
    }

    /// <summary>
    /// Returns the first descendant with a name or relative path; null if there is none. Searches the children first, then each child in the same
    /// way.
    /// </summary>
    internal static Transform? FindDescendant(this Transform? parent, string? name)
    {
        if (!parent || string.IsNullOrEmpty(name)) return null;
        if (parent.Find(name) is { } found) return found;
        for (int i = 0; i < parent.ChildCount; i++)
            if (FindDescendant(parent.GetChild(i), name) is { } below) return below;
        return null;
    }

    /// <summary>Adds a transform and all its descendants to a dictionary by name. If several have the same name, the last one stays.</summary>
    internal static void CollectByName(this Transform parent, Dictionary<string, Transform> list)
    {
        list[parent.GameObject.Name] = parent;
        for (int i = 0; i < parent.ChildCount; i++) CollectByName(parent.GetChild(i), list);
    }

    public static void DestroyChildren(this Transform? parent)
    {
        while (parent && parent.ChildCount > 0)
        {
            var child = parent.GetChild(0);
            // Detached from an inactive parent, the child would become active until it is destroyed.
            if (!parent.GameObject.ActiveInHierarchy) child.GameObject.SetActive(false);
            child.SetParent(null);
            EngineObject.Destroy(child.GameObject);
        }
    }

    /// <summary>Instantiates a template as a child, with the position, rotation and scale of its parent.</summary>
    public static GameObject AddChild(this Transform parent, GameObject template)
    {
        var copy = GameObject.Instantiate(template, parent);
        copy.Transform.ResetValue();
        return copy;
    }

    // ---- Components ------------------------------------------------------------------------------------------

    public static T GetOrAddComponent<T>(this GameObject obj) where T : Component => obj.GetOrAddComponent<T>();

    public static T GetOrAddComponent<T>(this Component behaviour) where T : Component => behaviour.GameObject.GetOrAddComponent<T>();

    internal static void Split(Vector3 vector, out float x, out float y, out float z) => (x, y, z) = (vector.X, vector.Y, vector.Z);
}
