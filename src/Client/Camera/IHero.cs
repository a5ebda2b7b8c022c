using Scripting;

namespace KX.Game;

/// <summary>The hero, as far as the camera needs it.</summary>
public interface IHero
{
    /// <summary>The transform with the hero's position and rotation.</summary>
    Transform? positionAgent { get; }

    /// <summary>Whether scripts have disabled the automatic rotation of the camera.</summary>
    bool forbidCameraAutoRotate { get; }

    /// <summary>Whether the player holds the stick.</summary>
    bool StickInputing();

    void LockMove(bool locked);

    /// <summary>Called when the player has turned the camera by a drag, or the flight has ended.</summary>
    void ResetRotateStartCamera();

    /// <summary>Calls a function of the hero's Lua table; returns the default when there is none.</summary>
    T? CallLua<T>(string function, params ReadOnlySpan<LuaValue> arguments);

    // ---- Flight ----------------------------------------------------------------------------------------------

    bool isFly { get; }

    /// <summary>Whether the camera's direction steers the flight.</summary>
    bool IsAutoFly();

    /// <summary>Whether tilting the device steers the flight.</summary>
    bool IsInGyroFly();

    /// <summary>Whether the hero flies straight ahead, so that the camera can't be turned.</summary>
    bool IsInForwardFly();

    /// <summary>Returns how far a tilt of the device turns the camera, sideways and up; zero when it is too small.</summary>
    Vector2 TurnOf(Vector3 acceleration);
}
