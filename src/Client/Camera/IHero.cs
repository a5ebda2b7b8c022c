using Scripting;

namespace KX.Game;

/// <summary>The hero as the camera knows him.</summary>
public interface IHero
{
    /// <summary>Carries his place and the direction he faces.</summary>
    Transform? positionAgent { get; }

    /// <summary>The scripts want the camera to stay as it is.</summary>
    bool forbidCameraAutoRotate { get; }

    /// <summary>Whether the player holds the stick.</summary>
    bool StickInputing();

    void LockMove(bool locked);

    /// <summary>The camera has turned: the stick counts from where it looks now.</summary>
    void ResetRotateStartCamera();

    /// <summary>Asks a function of his Lua table; the default when there is none.</summary>
    T? CallLua<T>(string function, params ReadOnlySpan<LuaValue> arguments);

    // ---- Flight ----------------------------------------------------------------------------------------------

    bool isFly { get; }

    /// <summary>The view steers him.</summary>
    bool IsAutoFly();

    /// <summary>He steers by tilting the device.</summary>
    bool IsInGyroFly();

    /// <summary>He flies straight on.</summary>
    bool IsInForwardFly();

    /// <summary>How far a tilt turns the view, to the side and up; nothing when it is too small.</summary>
    Vector2 TurnOf(Vector3 acceleration);
}
