using Scripting;

namespace KX.Game;

/// <summary>Flies the hero: his speed, his turns and his haste. The view turns him, and the drag pad turns the view.</summary>
public sealed class Flight(PlayerMotorView motor)
{
    /// <summary>From here on up the land below is seen otherwise.</summary>
    public const float HIGH_LAYER_Y = 30;

    // ---- Set by InitFlyParams --------------------------------------------------------------------------------

    public float flyRotateSpeedX { get; set; } = 1.15f;

    public float flyRotateSpeedY { get; set; } = 0.95f;

    public float flyAngularSpeed { get; set; } = 800;

    public float flyRotateXMin { get; set; }

    public float flyRotateXMax { get; set; } = 1.15f;

    public float flyRotateYMin { get; set; }

    public float flyRotateYMax { get; set; } = 0.95f;

    public float autoFlyRotateSpeedX { get; set; } = 6;

    public float autoFlyRotateSpeedY { get; set; } = 5;

    public float autoFlyRotateXMin { get; set; }

    public float autoFlyRotateXMax { get; set; } = 6;

    public float autoFlyRotateYMin { get; set; }

    public float autoFlyRotateYMax { get; set; } = 5;

    /// <summary>Haste counts as straight ahead within so many degrees.</summary>
    public float boostStraightDegree { get; set; } = 30;

    public string boostCameraShake { get; set; } = "boostFly_camera";

    public string boostCameraShakeStraight { get; set; } = "boostFly_camera_straight";

    // ---- Set by SetFlyProperty -------------------------------------------------------------------------------

    public float verticalFlyMax { get; set; } = 5;

    public float verticalFlySpeedUp { get; set; } = 5;

    public float verticalFlySpeedDown { get; set; } = 5;

    public float verticalBoostMax { get; set; } = 10;

    public float verticalBoostSpeedUp { get; set; } = 10;

    public float verticalBoostSpeedDown { get; set; } = 10;

    public float forwardFlyMax { get; set; } = 5;

    public float forwardFlySpeedUp { get; set; } = 5;

    public float forwardFlySpeedDown { get; set; } = 5;

    public float forwardBoostMax { get; set; } = 10;

    public float forwardBoostSpeedUp { get; set; } = 10;

    public float forwardBoostSpeedDown { get; set; } = 10;

    /// <summary>Nobody flies higher by himself.</summary>
    public float sceneMaxY { get; set; } = 100;

    // ----------------------------------------------------------------------------------------------------------

    /// <summary>The drag pad.</summary>
    public Vector2 flyPan { get; set; }

    /// <summary>One frame of flight.</summary>
    public void Update() => motor.Hero.StopFlyMove();

    public void InitFlyParams(LuaTable table)
    {
    }

    public void SetFlyProperty(LuaTable table)
    {
    }

    public void ResetRotateStartCamera()
    {
    }
}
