/*
 * Offers the camera's settings as knobs that read and write the live objects directly. Find is the
 * gate: it hands out the knobs only while there is a hero with a camera view, which the Camera and
 * View shortcuts depend on. The two zoom knobs work on a separate TouchPan object in the scene,
 * which may be missing, so they go through Pan and Turn instead.
 */
using KX.Entites;
using KX.Game;
using KX.Utility;
using Velmora.Panel;

namespace KX.DevTools;

/// <summary>Settings for how the camera follows the hero, and how it responds to input.</summary>
public sealed class AdjustCameraPanel : TuningPanel
{
    /// <summary>
    /// Each knob has a label, a getter and a setter. The delegates look up their target on each
    /// call, so they follow a new hero without being rebuilt. By the labels, minPitch limits
    /// looking up and maxPitch looking down. The default angle is replaced as a whole with one
    /// component changed: setting y to 45 turns (20, 0, 0) into (20, 45, 0).
    /// </summary>
    private readonly Knob[] knobs =
    [
        new("旋转速率", static () => View.maxRotateAngle, static value => View.maxRotateAngle = value),
        new("y 轴速率", static () => View.pitchSensitivity, static value => View.pitchSensitivity = value),
        new("x 轴速率", static () => View.yawSensitivity, static value => View.yawSensitivity = value),
        new("最大仰角", static () => View.minPitch, static value => View.minPitch = value),
        new("最大俯角", static () => View.maxPitch, static value => View.maxPitch = value),
        new("距离速率", static () => View.moveSmoothTime, static value => View.moveSmoothTime = value),
        new("默认距离", static () => View.defaultDistance, static value => View.defaultDistance = value),
        new("最小距离", static () => View.minDistance, static value => View.minDistance = value),
        new("最大距离", static () => View.maxDistance, static value => View.maxDistance = value),
        new("相机移动最小距离", static () => View.minDistanceMoveCamera, static value => View.minDistanceMoveCamera = value),
        new("默认视角 x", static () => View.defaultAngle.X, static value => View.defaultAngle = View.defaultAngle with { X = value }),
        new("默认视角 y", static () => View.defaultAngle.Y, static value => View.defaultAngle = View.defaultAngle with { Y = value }),
        new("默认视角 z", static () => View.defaultAngle.Z, static value => View.defaultAngle = View.defaultAngle with { Z = value }),
        new("TargetY", static () => Camera.Aim.targetY, static value => Camera.Aim.targetY = value),
        new("FOV", static () => Camera.Aim.targetFOV, SetFieldOfView),
        new("相机到主角距离", static () => Camera.Aim.targetDistance, static value => Camera.Aim.targetDistance = value),
        new("当前相机 x", static () => Camera.Aim.Pitch, static value => Camera.Aim.Pitch = value),
        new("当前相机 y", static () => Camera.Aim.Yaw, static value => Camera.Aim.Yaw = value),
        new("屏幕拖拽延迟", static () => View.dragDelayTime, static value => View.dragDelayTime = value),
        new("手指相机缩放", static () => Pan.OrNull()?.gustureZoomSensitivity ?? 0, static value => Turn(pan => pan.gustureZoomSensitivity = value)),
        new("鼠标相机缩放", static () => Pan.OrNull()?.mouseZoomSensitivity ?? 0, static value => Turn(pan => pan.mouseZoomSensitivity = value)),
        new("最大速度", static () => View.maxScaleSpeed, static value => View.maxScaleSpeed = value),
        new("位置偏移", static () => View.positionOffset, static value => View.positionOffset = value),
        new("位置偏移 y", static () => View.positionOffsetY, static value => View.positionOffsetY = value),
    ];

    protected override string Title => "Camera";

    /// <summary>
    /// Valid only after Find has returned the knobs; without a hero this throws.
    /// </summary>
    private static CameraView Camera => EntityMainPlayer.p!.cameraView!;

    private static ViewValues View => Camera.Values;

    /// <summary>
    /// Searches the scene by name on each access, and is null when the object or its component is
    /// missing.
    /// </summary>
    private static TouchPan? Pan => GameObject.Find("TouchPan").OrNull()?.GetComponent<TouchPan>();

    /// <summary>
    /// Checks the hero and the view anew on each call, so the result can change from knobs to null
    /// when either goes away.
    /// </summary>
    protected override IReadOnlyList<Knob>? Find() => EntityMainPlayer.p.OrNull()?.cameraView ? knobs : null;

    private static void SetFieldOfView(float degrees)
    {
        // The target has to be set before Snap is called, so that Snap finds the new value.
        Camera.Aim.targetFOV = degrees;
        Camera.Aim.Snap();
    }

    private static void Turn(Action<TouchPan> change)
    {
        // Looks the object up once, so the check and the change use the same one. Without it the
        // change is dropped, and the zoom knobs read 0.
        if (Pan.OrNull() is { } pan) change(pan);
    }
}
