using Engine.Input;

namespace KX.Manager;

/// <summary>Forwards input gestures from scripts to the subscribers that control the hero and the camera.</summary>
[Exposed]
public class InputManager
{
    [Exposed]
    public InputManager()
    {
    }

    // ---- Events ----------------------------------------------------------------------------------------------

    /// <summary>Raised by a tap on the world, with its position in pixels from the lower left.</summary>
    [Exposed] public Action<Vector2>? eventInGameNaviClick { get; set; }

    /// <summary>Raised when the joystick moves, with its deflection from 0 to 1: x to the right, y forward, zero when it is released.</summary>
    [Exposed] public Action<Vector2>? eventInGameNaviMove { get; set; }

    [Exposed] public Action? eventInGameCameraDragStart { get; set; }

    [Exposed] public Action<Vector2>? eventInGameCameraDrag { get; set; }

    [Exposed] public Action? eventInGameCameraDragEnd { get; set; }

    [Exposed] public Action<Vector2>? eventInGameFlyDirectionDrag { get; set; }

    [Exposed] public Action<Vector2>? eventInGameAvaterDrag { get; set; }

    /// <summary>Raised by a zoom gesture. The argument is positive to zoom out, and has no fixed unit.</summary>
    [Exposed] public Action<float>? eventInGameCameraZoom { get; set; }

    /// <summary>Never raised. Kept for scripts that subscribe to it.</summary>
    [Exposed] public Action? eventInGameCameraLookAtSwitch { get; set; }

    /// <summary>Raised to move the camera to an orientation (pitch, yaw and roll in degrees) and a distance from the hero in metres.</summary>
    [Exposed] public Action<Vector3, float>? eventInGameCameraSetPosition { get; set; }

    [Exposed] public Action? eventInGameShake { get; set; }

    // ---- Methods that raise them -----------------------------------------------------------------------------

    [Exposed] public void InGameNaviClick(float x, float y) => eventInGameNaviClick?.Invoke(new Vector2(x, y));

    [Exposed] public void InGameNaviMove(float x, float y) => eventInGameNaviMove?.Invoke(new Vector2(x, y));

    [Exposed] public void InGameCameraDragStart() => eventInGameCameraDragStart?.Invoke();

    [Exposed] public void InGameCameraDrag(float dx, float dy) => eventInGameCameraDrag?.Invoke(new Vector2(dx, dy));

    [Exposed] public void InGameCameraDragEnd() => eventInGameCameraDragEnd?.Invoke();

    [Exposed] public void InGameFlyDirectionDrag(float x, float y) => eventInGameFlyDirectionDrag?.Invoke(new Vector2(x, y));

    [Exposed] public void InGameAvaterDrag(float dx, float dy) => eventInGameAvaterDrag?.Invoke(new Vector2(dx, dy));

    [Exposed] public void InGameCameraZoom(float delta) => eventInGameCameraZoom?.Invoke(delta);

    [Exposed]
    public void InGameCameraSetPosition(float ax, float ay, float az, float distance) => eventInGameCameraSetPosition?.Invoke(new Vector3(ax, ay, az), distance);

    [Exposed] public void InGameShake() => eventInGameShake?.Invoke();

    /// <summary>Has no effect: desktop computers don't vibrate.</summary>
    [Exposed] public void Vibrate() => Sensors.Vibrate();
}
