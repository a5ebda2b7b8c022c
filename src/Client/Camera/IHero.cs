using Scripting;

namespace KX.Game;

/// <summary>The hero, as far as the camera needs it.</summary>
public interface IHero
{
    /// <summary>The transform with the hero's position and rotation.</summary>
    Transform? positionAgent { get; }

    /// <summary>Whether scripts have disabled the automatic rotation of the camera.</summary>
    bool forbidCameraAutoRotate { get; }

    /// <summary>Whether the player holds the movement stick.</summary>
    bool StickInputing();

    void LockMove(bool locked);

    /// <summary>Clears the flag that the player last turned the camera by the drag pad. Called on a direct drag, and after a flight.</summary>
    void ResetRotateStartCamera();

    /// <summary>Calls a function of the hero's Lua table; returns the default when there is none.</summary>
    T? CallLua<T>(string function, params ReadOnlySpan<LuaValue> arguments);

    // ---- Flight ----------------------------------------------------------------------------------------------

    bool isFly { get; }

    /// <summary>Whether the camera's direction steers the hero in the selected flight mode, not the stick. Can be true outside a flight.</summary>
    bool IsAutoFly();

    /// <summary>Whether the hero flies in the mode in which tilting the device turns the camera.</summary>
    bool IsInGyroFly();

    /// <summary>Whether the flight mode ignores the drag pad and the tilt of the device. Drags on the screen still turn the camera.</summary>
    bool IsInForwardFly();

    /// <summary>Converts the device's acceleration, in g, to a turn of the camera: yaw and pitch, in degrees per thirtieth of a second.</summary>
    Vector2 TurnOf(Vector3 acceleration);
}
