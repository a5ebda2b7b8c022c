using KX.Const;
using KX.Game;

namespace KX.Utility;

/// <summary>Hides an object between camera and player, which the caller has found, and shows it again.</summary>
public sealed class CameraCollider : Behaviour
{
    /// <summary>Whether objects fade, instead of disappearing at once.</summary>
    public bool blendMode = true;

    /// <summary>The duration of a fade, in seconds.</summary>
    public float duration = 0.3f;

    /// <summary>The mask of the layers with objects that may be hidden. Only for the caller's search.</summary>
    public int Layer = 1 << LayerDefine.LAYER_CAMERA_COLLIDER;

    private Transform? curTransform;

    public void HideRender(Transform t, bool hide)
    {
        var view = t.GetOrAddComponent<RenderView>();
        view.blendMode = blendMode;
        view.duration = duration;
        view.StartHide(hide);
    }

    /// <summary>Shows the object again that the previous call received, and remembers the new one for the next call. Hides nothing.</summary>
    public void RestoreRender(Transform? t)
    {
        if (curTransform) HideRender(curTransform, false);
        curTransform = t;
    }
}
