using KX.Manager;

namespace KX.Utility;

// Objects and their transforms. A missing or destroyed one is no error, unless it says so.
public static partial class PUtil
{
    /// <summary>What the x of a place reads as when there is no transform: far from everything.</summary>
    private const float Nowhere = -10000;

    // ---- Shown or not ----------------------------------------------------------------------------------------

    /// <summary>Shows an object in its full size, or shrinks it to nothing. It stays active.</summary>
    [Exposed] public static void SetVisible(GameObject? go, bool isVisible) => SetVisibleImpl(go.OrNull()?.Transform, isVisible);

    [Exposed] public static void SetVisible(Component? component, bool isVisible) => SetVisibleImpl(component.OrNull()?.Transform, isVisible);

    [Exposed] public static void SetActive(GameObject? go, bool active) => go.OrNull()?.SetActive(active);

    [Exposed] public static void SetActive(Component? component, bool active) => component.OrNull()?.GameObject.SetActive(active);

    [Exposed] public static void SetObjActive(GameObject? target, bool active) => target.OrNull()?.SetActive(active);

    // ---- Finding ---------------------------------------------------------------------------------------------

    /// <summary>The transform itself or the first one below it that has a name, depth first.</summary>
    [Exposed] public static Transform? FindByName(Transform parent, string name) => Framework.TransformEx.FindByName(parent, name);

    /// <summary>Finds a name or a path below a transform: among its children first, then below each of them the same way.</summary>
    [Exposed] public static Transform? FindChildByName(Transform? parent, string? name) => parent.FindNearest(name);

    /// <summary>Takes down a transform and all below it by name. Of equal names the last one stays.</summary>
    [Exposed] public static void GetChildrenDict(Transform parent, Dictionary<string, Transform> dict) => parent.ListByName(dict);

    [Exposed] public static Component? GetComponentByType(Component component, Type type) => component.GetComponent(type);

    [Exposed] public static Component? FindComponent(Transform trans, string path, Type type) => trans.Find(path)?.GetComponent(type);

    /// <summary>Finds a component by the number that <see cref="StringPool"/> gave its path.</summary>
    [Exposed] public static Component? FindComponentNoGC(Transform trans, int pathid, Type type) => FindComponent(trans, StringPool.Get(pathid), type);

    [Exposed] public static Transform? FindChildNoGC(Transform trans, int pathid) => trans.Find(StringPool.Get(pathid));

    // ---- Parents and children --------------------------------------------------------------------------------

    /// <summary>Copies a template to the place of a parent.</summary>
    [Exposed]
    public static GameObject? AddChild(Transform? parent, GameObject template) =>
        parent ? parent.AddChild(template) : null;

    /// <summary>Moves an object to the place of a parent.</summary>
    [Exposed]
    public static GameObject SetParent(Transform? parent, GameObject go)
    {
        go.Transform.SetParent(parent, keepWorldPlacement: false);
        go.Transform.ResetValue();
        return go;
    }

    [Exposed] public static void DestroyChildren(Transform? t) => t.DestroyChildren();

    /// <summary>Puts an object and all below it on a layer.</summary>
    [Exposed] public static void SetRecursively(Transform? xform, int layer) => SetLayerRecursively(xform, layer);

    public static void SetLayerRecursively(Transform? xform, int layer) => xform.ChangeLayersRecursively(layer);

    // ---- Places as plain numbers, so that scripts make no vectors --------------------------------------------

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

    /// <summary>The local place moved along the object's own right and up.</summary>
    [Exposed]
    public static void GetInverseTransformDirectionXY(Transform? trans, float dirX, float dirY, out float x, out float y, out float z) =>
        TransformEx.Split(trans ? trans.LocalPosition + (trans.Right * dirX) + (trans.Up * dirY) : new Vector3(Nowhere, 0, 0), out x, out y, out z);

    // ---- Assets ----------------------------------------------------------------------------------------------

    /// <summary>Which group of the resource cache an asset belongs to, by its path.</summary>
    [Exposed] public static int GetAssetType(string key) => ResourceCache.KindOf(key);

    private static void SetVisibleImpl(Transform? trans, bool isVisible) => trans.SetLocalScale(isVisible ? 1 : 0);
}
