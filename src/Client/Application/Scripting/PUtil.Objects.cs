using KX.Manager;

namespace KX.Utility;

// Game objects and transforms. Most functions ignore missing or destroyed ones.
public static partial class PUtil
{
    /// <summary>The x coordinate returned for a missing transform: far from everything.</summary>
    private const float Nowhere = -10000;

    // ---- Visibility ------------------------------------------------------------------------------------------

    /// <summary>Shows or hides an object by setting its scale to 1 or 0. It stays active.</summary>
    [Exposed] public static void SetVisible(GameObject? go, bool isVisible) => SetVisibleImpl(go.OrNull()?.Transform, isVisible);

    [Exposed] public static void SetVisible(Component? component, bool isVisible) => SetVisibleImpl(component.OrNull()?.Transform, isVisible);

    [Exposed] public static void SetActive(GameObject? go, bool active) => go.OrNull()?.SetActive(active);

    [Exposed] public static void SetActive(Component? component, bool active) => component.OrNull()?.GameObject.SetActive(active);

    [Exposed] public static void SetObjActive(GameObject? target, bool active) => target.OrNull()?.SetActive(active);

    // ---- Finding ---------------------------------------------------------------------------------------------

    /// <summary>Returns the transform itself or the first descendant with a name, depth first.</summary>
    [Exposed] public static Transform? FindByName(Transform parent, string name) => Framework.TransformEx.FindByName(parent, name);

    /// <summary>Returns the first descendant with a name or relative path. Searches the children first, then each child in the same way.</summary>
    [Exposed] public static Transform? FindChildByName(Transform? parent, string? name) => parent.FindDescendant(name);

    /// <summary>Adds a transform and all its descendants to a dictionary by name. Of equal names the last one stays.</summary>
    [Exposed] public static void GetChildrenDict(Transform parent, Dictionary<string, Transform> dict) => parent.CollectByName(dict);

    [Exposed] public static Component? GetComponentByType(Component component, Type type) => component.GetComponent(type);

    [Exposed] public static Component? FindComponent(Transform trans, string path, Type type) => trans.Find(path)?.GetComponent(type);

    /// <summary>Returns a component of a descendant, whose path is given as an id of the <see cref="StringPool"/>.</summary>
    [Exposed] public static Component? FindComponentNoGC(Transform trans, int pathid, Type type) => FindComponent(trans, StringPool.Get(pathid), type);

    [Exposed] public static Transform? FindChildNoGC(Transform trans, int pathid) => trans.Find(StringPool.Get(pathid));

    // ---- Parents and children --------------------------------------------------------------------------------

    /// <summary>Instantiates a template as a child, with the position, rotation and scale of the parent. Null without a parent.</summary>
    [Exposed]
    public static GameObject? AddChild(Transform? parent, GameObject template) =>
        parent ? parent.AddChild(template) : null;

    /// <summary>Makes an object a child with the position, rotation and scale of the parent. Null makes it a root object at the origin.</summary>
    [Exposed]
    public static GameObject SetParent(Transform? parent, GameObject go)
    {
        go.Transform.SetParent(parent, keepWorldPlacement: false);
        go.Transform.ResetValue();
        return go;
    }

    [Exposed] public static void DestroyChildren(Transform? t) => t.DestroyChildren();

    /// <summary>Sets the layer of an object and all its descendants.</summary>
    [Exposed] public static void SetRecursively(Transform? xform, int layer) => SetLayerRecursively(xform, layer);

    public static void SetLayerRecursively(Transform? xform, int layer) => xform.ChangeLayersRecursively(layer);

    // ---- Positions, rotations and scales as plain numbers, so that scripts allocate no vectors ---------------

    [Exposed]
    public static void GetLocalPositionXYZ(Transform? trans, out float x, out float y, out float z) =>
        TransformEx.Split(trans ? trans.LocalPosition : new Vector3(Nowhere, 0, 0), out x, out y, out z);

    [Exposed] public static void SetLocalPositionXYZ(Transform? trans, float x, float y, float z) => trans.SetLocalPosition(x, y, z);

    [Exposed] public static void GetLocalScaleXYZ(Transform? trans, out float x, out float y, out float z) => trans.GetLocalScale(out x, out y, out z);

    [Exposed] public static void SetLocalScaleXYZ(Transform? trans, float x, float y, float z) => trans.SetLocalScale(x, y, z);

    [Exposed]
    public static void GetRotationXYZW(Transform? trans, out float x, out float y, out float z, out float w)
    {
        var rotation = trans ? trans.Rotation : default;
        (x, y, z, w) = (rotation.X, rotation.Y, rotation.Z, rotation.W);
    }

    [Exposed]
    public static void SetRotationXYZW(Transform? trans, float x, float y, float z, float w)
    {
        if (trans) trans.Rotation = new Quaternion(x, y, z, w);
    }

    [Exposed]
    public static void GetTransformUpXYZ(Transform? trans, out float x, out float y, out float z) =>
        TransformEx.Split(trans ? trans.Up : default, out x, out y, out z);

    [Exposed]
    public static void GetTransformRightXYZ(Transform? trans, out float x, out float y, out float z) =>
        TransformEx.Split(trans ? trans.Right : default, out x, out y, out z);

    /// <summary>
    /// Returns a transform's local position plus <c>dirX</c> times its right and <c>dirY</c> times its up vector, both in world space. Without a
    /// transform, x is <see cref="Nowhere"/>.
    /// </summary>
    [Exposed]
    public static void GetInverseTransformDirectionXY(Transform? trans, float dirX, float dirY, out float x, out float y, out float z) =>
        TransformEx.Split(trans ? trans.LocalPosition + (trans.Right * dirX) + (trans.Up * dirY) : new Vector3(Nowhere, 0, 0), out x, out y, out z);

    // ---- Assets ----------------------------------------------------------------------------------------------

    /// <summary>Returns the type of an asset, derived from its path: one of <c>GameConst.ASSET_TYPE_…</c>.</summary>
    [Exposed] public static int GetAssetType(string key) => ResourceCache.KindOf(key);

    private static void SetVisibleImpl(Transform? trans, bool isVisible) => trans.SetLocalScale(isVisible ? 1 : 0);
}
