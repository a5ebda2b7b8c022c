using KX.Const;
using KX.Game;

namespace KX.Utility;

/// <summary>Hides the object between the camera and the player, and shows it again.</summary>
public sealed class CameraCollider : Behaviour
{
    /// <summary>Whether objects fade, instead of disappearing at once.</summary>
    public bool blendMode = true;

    /// <summary>The duration of a fade, in seconds.</summary>
    public float duration = 0.3f;

    /// <summary>The layers of the objects that are hidden.</summary>
    public int Layer = 1 << LayerDefine.LAYER_CAMERA_COLLIDER;

    private Transform? curTransform;

    public void HideRender(Transform t, bool hide)
    {
        var view = t.GetOrAddComponent<RenderView>();
        view.blendMode = blendMode;
        view.duration = duration;
        view.StartHide(hide);
    }

    /// <summary>Shows the object that was hidden last, and remembers the next one.</summary>
    public void RestoreRender(Transform? t)
    {
        if (curTransform) HideRender(curTransform, false);
        curTransform = t;
    }
}
