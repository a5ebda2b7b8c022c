using Engine.Animation;
using KX.Core;
using Scripting;

namespace KX.Game;

/// <summary>Shakes the camera of a scene without a hero, and plays camera animations around the displayed model.</summary>
/// <remarks>Its children are the "Camera", and the "ShakeTarget" that the clips animate.</remarks>
public class ShakeHelper : View
{
    private static readonly string[] msgList = ["CAMERASHAKE_ANIM_SELECT", "CAMERA_SHAKE"];

    private ClipPlayer? anim;
    private Transform? cameraTransform;
    private Transform? shakeTarget;

    /// <summary>The first instance. Later ones destroy themselves.</summary>
    public static ShakeHelper? instance { get; private set; }

    public override string[] messages => msgList;

    /// <summary>The name of the clip that <see cref="PlayTargetAnim"/> plays; null until a message has selected one.</summary>
    public string? targetAnimName { get; private set; }

    public override void OnMessage(IMessage message)
    {
        switch (message.name)
        {
            case "CAMERASHAKE_ANIM_SELECT" when message.body is LuaTable table:
                targetAnimName = table.Get("camAnimSelectName", "");
                message.handled = true;
                break;
            // Other subscribers may have the clips that are missing here.
            case "CAMERA_SHAKE" when message.body is string clip && PlayAnimClip(clip):
                message.handled = true;
                break;
        }
    }

    /// <summary>Plays a camera animation, such as a shake, by the name of its clip. Returns false when there is no such clip.</summary>
    public bool PlayAnimClip(string name) => anim.OrNull()?.GetState(name) is not null && anim!.Play(name);

    public void PlayTargetAnim()
    {
        if (targetAnimName is { } name) PlayAnimClip(name);
    }

    public void StopTargetAnim()
    {
        anim.OrNull()?.Stop();
        if (shakeTarget) (shakeTarget!.LocalPosition, shakeTarget.LocalRotation) = (default, Quaternion.Identity);
    }

    protected override void OnAdded()
    {
        if (instance)
        {
            Destroy(this);
            return;
        }

        instance = this;
        (anim, cameraTransform, shakeTarget) = (GetComponent<ClipPlayer>(), Transform.Find("Camera"), Transform.Find("ShakeTarget"));
        base.OnAdded();
    }

    protected override void OnDisable() => StopTargetAnim();

    protected override void OnLateFrame()
    {
        if (cameraTransform && shakeTarget) (cameraTransform!.LocalPosition, cameraTransform.LocalRotation) = (shakeTarget!.LocalPosition, shakeTarget.LocalRotation);
    }

    protected override void OnDestroy()
    {
        if (instance != this) return;
        instance = null;
        base.OnDestroy();
    }
}
