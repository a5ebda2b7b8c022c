/*
 * Maps the names of messages to actions on the camera. A subscriber registers for the names in
 * Names and passes each message to Deliver, which finds the handler and calls it with the camera
 * and the message's body. The handlers hold no state: they convert the untyped body and forward
 * the call to the part of CameraView that does the work, such as Zoom, Follow, Tweens or Flight.
 */
using System.Globalization;
using Scripting;

namespace KX.Game;

/// <summary>The messages that control the camera, each with its handler.</summary>
internal static class CameraMessages
{
    /// <summary>
    /// Must stay above Names, which copies the keys while the class is initialized. A new entry is
    /// thereby subscribed to without further steps, but a repeated key silently replaces the
    /// earlier handler. Bodies of a wrong type do not throw: "as" turns them into null, which the
    /// called method receives, and "is true" counts everything except a boxed true as false, even 1
    /// or the text "true".
    /// </summary>
    private static readonly Dictionary<string, Action<CameraView, object?>> handlers = new()
    {
        // Shakes and slow motion
        ["CAMERA_SHAKE"] = static (camera, body) => camera.PlayShake(body as string),
        ["CAMERA_SHAKE_STOP"] = static (camera, _) => camera.Shake.Stop(),
        ["TIME_SCALE_MODE"] = static (camera, body) =>
        {
            // Slow motion starts only while the camera is active and enabled. The handlers for
            // shakes make no such test here.
            if (camera.IsActiveAndEnabled) camera.SlowMotion.Start(body as LuaTable, camera.Hero);
        },

        // View modes
        ["CHANGE_VIEW_MODE"] = static (camera, body) => camera.Modes.Apply(body as LuaTable),
        ["CAMERA_MODE_DATA_SET"] = static (camera, body) => camera.Modes.SetList(body as LuaTable),
        ["CAMERA_CHANGE_MODE"] = static (camera, body) => camera.Modes.Choose(body),
        ["CAMERA_SET_TEMP_MODE"] = static (camera, body) => camera.Modes.SetTemporary(body as LuaTable),
        ["CAMERA_RESET_TEMP_MODE"] = static (camera, _) => camera.Modes.Restore(),
        ["cameraDistanceLock"] = static (camera, body) => camera.Zoom.isLockCameraMode = body is true,
        ["CHECK_ENTER_NEAR_MODE"] = static (camera, _) => camera.EnterNearMode(),
        ["OUT_NEAR_MODE"] = static (camera, _) => camera.LeaveNearMode(),
        ["CAMERA_FORBID_TOUCH_CHANGE_MODE"] = static (camera, body) => camera.NearMode.ForbidTouch(body is true),
        ["CAMERA_FORBID_PHOTO_MODEL"] = static (camera, body) => camera.NearMode.ForbidPhoto(body is true),

        // Position
        ["CAMERA_SET_POSTION"] = static (camera, body) => camera.SetPosition(body as LuaTable),
        ["RESET_CAMERA"] = static (camera, body) => camera.ResetCamera(body as LuaTable),
        ["DISABLE_MAIN_CAMERA"] = static (camera, _) => camera.GameObject.SetActive(false),
        ["CAMERA_DELAY"] = static (camera, body) =>
        {
            // Numbers can arrive boxed in different types, and unboxing a long or double directly
            // as float would throw, so Convert does it: a long 2 becomes 2f. The test of the type
            // keeps out null, which Convert would turn into a delay of 0, and texts, which it
            // would try to parse.
            if (body is float or double or long or int) camera.Follow.Delay(Convert.ToSingle(body, CultureInfo.InvariantCulture));
        },
        ["CAMERA_DELAY_RESET"] = static (camera, _) => camera.Follow.ResetDelay(),

        // Target
        ["CAMERA_FREEZE"] = static (camera, _) => camera.Target.Freeze(),
        ["CAMERA_UNFREEZE"] = static (camera, _) => camera.Target.Unfreeze(),
        ["CAMERA_SET_FREEZE"] = static (camera, body) => camera.PlaceFrozen(body as LuaTable),
        ["CAMERA_BITE_START"] = static (camera, body) => camera.Target.Follow(body as Transform),
        ["CAMERA_BITE_END"] = static (camera, _) => camera.Target.Return(),
        ["CAMERA_SET_LOOK_AT_TRANSFORM"] = static (camera, body) => camera.Target.Follow(body as Transform),

        // Rotation and field of view
        ["CAMERA_AUTO_ROTATE"] = static (camera, body) => camera.TurnToTarget.Start(body as LuaTable),
        ["CAMERA_AUTO_ROTATE_STOP"] = static (camera, _) => camera.TurnToTarget.Stop(),
        ["CAMERA_NAVI_ROTATE"] = static (camera, _) => camera.PathAlignment.Start(),
        ["CAMERA_NAVI_ROTATE_STOP"] = static (camera, _) => camera.PathAlignment.Stop(),
        ["ADJUST_CAMERA_FOV"] = static (camera, body) => camera.Tweens.ChangeFieldOfView(body as LuaTable),
        ["PLAYER_GO_START_STOP_TO_FOV"] = static (camera, body) => camera.Tweens.ChangeFieldOfView(body as LuaTable),
        ["STOP_ADJUST_CAMERA_FOV"] = static (camera, _) => camera.Tweens.EndFieldOfView(),
        ["ADJUST_CAMERA_ROT"] = static (camera, body) => camera.Tweens.ChangeYaw(body as LuaTable),
        ["STOP_ADJUST_CAMERA_ROT"] = static (camera, _) => camera.Tweens.EndYaw(),

        // Dialogue
        ["ENTER_CLOSE_UP_DIALOG"] = static (camera, _) => camera.Dialogue.isInCloseUpDialog = true,
        ["EXIT_CLOSE_UP_DIALOG"] = static (camera, _) =>
        {
            // Clears only the flag that ENTER_CLOSE_UP_DIALOG sets. The dialogue camera itself is
            // started and ended by the two messages that follow.
            camera.Dialogue.isInCloseUpDialog = false;
            // Calls CancelYaw, whereas STOP_ADJUST_CAMERA_ROT calls EndYaw. They are separate
            // operations, so do not merge the handlers.
            camera.Tweens.CancelYaw();
        },
        ["SET_CLOSE_UP_DIALOG_CAMERA"] = static (camera, body) => camera.Dialogue.Start(body as LuaTable),
        ["RESUME_CLOSE_UP_DIALOG_CAMERA"] = static (camera, _) => camera.Dialogue.End(),

        // Flight
        ["ON_FLY_ROTATE"] = static (camera, body) =>
        {
            // Turning is the player's input, so it is dropped while the camera ignores input, as
            // is a body that is no Vector2. The other flight messages report changes of state and
            // pass regardless.
            if (!camera.IgnoresInput && body is Vector2 pan) camera.Flight.Turn(pan, camera.Hero);
        },
        ["ON_FLY_START"] = static (camera, _) => camera.Flight.Start(),
        ["ON_FLY_END"] = static (camera, _) => camera.Flight.End(camera.Hero),
        ["ON_FLY_MODE_CHANGE"] = static (camera, _) => camera.Flight.AlignWithHero(camera.Hero),
        ["ON_FLY_BOOST_START"] = static (camera, _) => camera.Flight.SetBoost(true),
        ["ON_FLY_BOOST_END"] = static (camera, _) => camera.Flight.SetBoost(false),
        ["ENTER_FLY_BOOST_MOVE"] = static (camera, _) => camera.Flight.WidenFieldOfView(true),
        ["EXIT_FLY_BOOST_MOVE"] = static (camera, _) => camera.Flight.WidenFieldOfView(false),

        ["RESET_ROOF_ISHIDE_VALUE"] = static (camera, _) => camera.ResetRoofIsHideValue(),
    };

    /// <summary>All messages that the camera subscribes to. The last five have no handler, and no effect.</summary>
    public static string[] Names { get; } =
        [.. handlers.Keys, "MAIN_PLAYER_DEAD", "MAIN_PLAYER_BORN", "TOGGLE_BACKBROUND", "APPLICATION_QUIT", "CAMERA_BACK_LAST_MODE"];

    /// <summary>
    /// Runs the handler synchronously, so an exception in it reaches the caller. Names must match
    /// exactly, including case, as in "cameraDistanceLock".
    /// </summary>
    public static void Deliver(CameraView camera, string name, object? body)
    {
        // TryGetValue instead of the indexer, because the names without a handler arrive here too
        // and would otherwise throw.
        if (handlers.TryGetValue(name, out var handler)) handler(camera, body);
    }
}
