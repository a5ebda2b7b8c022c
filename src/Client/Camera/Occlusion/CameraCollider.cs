using KX.Const;
using KX.Game;

namespace KX.Utility;

/// <summary>Hides and shows objects that the caller has found between camera and player.</summary>
public sealed class CameraCollider : Behaviour
{
    /// <summary>Whether objects between camera and player fade out, instead of disappearing at once.</summary>
    public bool blendMode = true;

    /// <summary>Seconds in which an object between camera and player fades out, or in again.</summary>
    public float duration = 0.3f;

    /// <summary>The layers in which a caller should search for objects to hide. Not used by this class.</summary>
    public int Layer = 1 << LayerDefine.LAYER_CAMERA_COLLIDER;

    private Transform? curTransform;

    public void HideRender(Transform t, bool hide)
    {
        var view = t.GetOrAddComponent<RenderView>();
        view.blendMode = blendMode;
        view.duration = duration;
        view.StartHide(hide);
    }

    /// <summary>Shows the object passed by the previous call, and remembers the given one for the next call, without hiding it.</summary>
    public void RestoreRender(Transform? t)
    {
        if (curTransform) HideRender(curTransform, false);
        curTransform = t;
    }
}
