using KX.Const;
using KX.Game;

namespace KX.Utility;

/// <summary>Hides what stands between the camera and the player, and brings it back.</summary>
public sealed class CameraCollider : Behaviour
{
    /// <summary>Fade instead of switching off.</summary>
    public bool blendMode = true;

    /// <summary>Seconds of a fade.</summary>
    public float duration = 0.3f;

    /// <summary>What can be in the way.</summary>
    public int Layer = 1 << LayerDefine.LAYER_CAMERA_COLLIDER;

    private Transform? curTransform;

    public void HideRender(Transform t, bool hide)
    {
        var view = t.GetOrAddComponent<RenderView>();
        view.blendMode = blendMode;
        view.duration = duration;
        view.StartHide(hide);
    }

    /// <summary>Brings back what was hidden last, and remembers the next.</summary>
    public void RestoreRender(Transform? t)
    {
        if (curTransform) HideRender(curTransform, false);
        curTransform = t;
    }
}
