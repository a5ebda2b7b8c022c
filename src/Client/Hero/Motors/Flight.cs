using KX.Core;
using KX.Entites;
using KX.Utility;
using Scripting;

namespace KX.Game;

/// <summary>Moves the hero in the flight modes where the camera's direction steers it. Also turns the camera by the drag pad.</summary>
internal sealed class Flight(PlayerMotorView motor)
{
    /// <summary>The height in the world, in metres, above which the hero flies high. Messages report when the hero crosses it.</summary>
    public const float HIGH_LAYER_Y = 30;

    // ---- Set by InitFlyParams --------------------------------------------------------------------------------

    // Only stored, without an effect: the settings from flyRotateSpeedX to flyRotateYMax.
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

    /// <summary>
    /// The horizontal angle between flight and view direction, in degrees. Below it, a boost plays <see cref="boostCameraShakeStraight"/>.
    /// </summary>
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

    /// <summary>The greatest height in the world to which the hero can fly, in metres. Set by <see cref="PlayerMotorView.InitFlyMaxY"/>.</summary>
    public float sceneMaxY { get; set; } = 100;

    // ----------------------------------------------------------------------------------------------------------

    private bool sendBoostMoveStart, isTurning;
    private bool? inHighLayer;
    private double lastOverMaxYWarnTime = double.NegativeInfinity;
    private Vector3 rotateStartCameraForward;

    private EntityMainPlayer Hero => motor.Hero;

    /// <summary>
    /// The current input of the drag pad, as fractions of <see cref="autoFlyRotateSpeedX"/> and <see cref="autoFlyRotateSpeedY"/>: x to the right,
    /// y up; 0 when it is released.
    /// </summary>
    public Vector2 flyPan { get; set; }

    /// <summary>Whether the player last turned the camera by the drag pad in this flight, not by a direct drag.</summary>
    public bool HasRotateStartCamera => rotateStartCameraForward != default;

    public void ResetRotateStartCamera() => rotateStartCameraForward = default;

    /// <summary>Moves the hero and turns the camera for one frame.</summary>
    public void Update()
    {
        Hero.flyMoving = IsSteered;
        UpdateFlyVertSpeed(Time.DeltaTime);
        UpdateAutoFly(Time.DeltaTime);
        UpdateAutoFlyRotate(Time.DeltaTime);
        UpdateBoostFly();
        UpdateFlyHighLayer();
        StickAutoFly(Time.DeltaTime);
    }

    private bool IsSteered => motor.StickInputing() || Hero.flyVertBtnSt != VerticalBtnState.None;

    // ---- Speed -----------------------------------------------------------------------------------------------

    internal void UpdateFlyVertSpeed(float seconds)
    {
        var (most, up, down) = Hero.isFlyBoost ? (verticalBoostMax, verticalBoostSpeedUp, verticalBoostSpeedDown) : (verticalFlyMax, verticalFlySpeedUp, verticalFlySpeedDown);
        int way = (int)Hero.flyVertBtnSt;
        Hero.verticalFlySpeed = way == 0
            ? Mathx.MoveTowards(Hero.verticalFlySpeed, 0, down * seconds)
            : Math.Clamp(Hero.verticalFlySpeed + (way * up * seconds), -most, most);
    }

    internal void UpdateAutoFly(float seconds)
    {
        if (Hero.IsAutoFlyForwad()) AddFlyForwardSpeed(motor.Transform.Forward, seconds);
        else Hero.forwardFlySpeed = Mathx.MoveTowards(Hero.forwardFlySpeed, default, forwardFlySpeedDown * seconds);
    }

    /// <summary>Accelerates in a direction. After a boost, the speed decreases to the normal limit.</summary>
    /// <param name="seconds">The duration of the frame.</param>
    internal void AddFlyForwardSpeed(Vector3 direction, float seconds)
    {
        float now = Hero.forwardFlySpeed.Length();
        var speed = Hero.forwardFlySpeed + (direction * (Hero.isFlyBoost ? forwardBoostSpeedUp : forwardFlySpeedUp) * seconds);
        float length = !Hero.isFlyBoost && now > forwardFlyMax
            ? MathF.Max(forwardFlyMax, now - (forwardFlySpeedUp * seconds))
            : MathF.Min(Hero.isFlyBoost ? forwardBoostMax : forwardFlyMax, speed.Length());
        Hero.forwardFlySpeed = Mathx.NormalizeOrZero(speed) * length;
    }

    // ---- Turning ---------------------------------------------------------------------------------------------

    /// <summary>Turns the camera by the drag pad, unless the camera is still turning. Releasing the pad ends the camera's roll.</summary>
    private void UpdateAutoFlyRotate(float seconds)
    {
        if (flyPan == default)
        {
            if (isTurning) Send("ON_FLY_ROTATE", Vector2.Zero);
            isTurning = false;
            return;
        }

        if (Hero.cameraView.OrNull()?.IsCameraDragging() == true) return;
        if (!HasRotateStartCamera && motor.cameraViewTrans.OrNull() is { } camera) rotateStartCameraForward = camera.Forward;
        isTurning = true;
        Send("ON_FLY_ROTATE", TurnOf(flyPan, seconds));
    }

    /// <summary>Converts input of the drag pad to the camera's rotation in a frame, in degrees. The settings are in degrees per 1/30 s.</summary>
    internal Vector2 TurnOf(Vector2 pan, float seconds) => seconds * 30 * new Vector2(
        Within(pan.X * autoFlyRotateSpeedX, autoFlyRotateXMin, autoFlyRotateXMax), Within(-pan.Y * autoFlyRotateSpeedY, autoFlyRotateYMin, autoFlyRotateYMax));

    private static float Within(float value, float least, float most) => MathF.CopySign(MathF.Min(MathF.Max(MathF.Abs(value), least), most), value);

    // ---- Boost and height ------------------------------------------------------------------------------------

    private void UpdateBoostFly()
    {
        bool isBoosting = Hero.isFlyBoost && (IsSteered || Hero.IsAutoFlyForwad());
        if (isBoosting == sendBoostMoveStart) return;
        sendBoostMoveStart = isBoosting;
        if (!isBoosting)
        {
            Send("EXIT_FLY_BOOST_MOVE");
            return;
        }

        bool isStraight = IsBoostFlyStraight();
        Send("ENTER_FLY_BOOST_MOVE", isStraight);
        Send("CAMERA_SHAKE", isStraight ? boostCameraShakeStraight : boostCameraShake);
    }

    private bool IsBoostFlyStraight()
    {
        if (Hero.forwardFlySpeed == default || motor.cameraViewTrans.OrNull() is not { } camera) return false;
        return Mathx.Angle(camera.Forward with { Y = 0 }, Hero.forwardFlySpeed with { Y = 0 }) < boostStraightDegree;
    }

    private void UpdateFlyHighLayer()
    {
        bool isHigh = motor.Transform.Position.Y > HIGH_LAYER_Y;
        if (isHigh == inHighLayer) return;
        inHighLayer = isHigh;
        Send(isHigh ? "FLY_ENTER_HIGH_LAYER" : "FLY_LEAVE_HIGH_LAYER");
    }

    /// <summary>
    /// Tells the camera that boosted movement and turning are over, and makes the hero upright. Called when the flight ends or changes to
    /// <see cref="FlyMode.Normal"/>.
    /// </summary>
    public void End()
    {
        if (sendBoostMoveStart) Send("EXIT_FLY_BOOST_MOVE");
        if (isTurning) Send("ON_FLY_ROTATE", Vector2.Zero);
        (sendBoostMoveStart, isTurning, inHighLayer, flyPan) = (false, false, null, default);
        motor.Transform.Rotation = Mathx.AngleAxis(motor.Transform.EulerAngles.Y, Vector3.UnitY);
    }

    // ---- Movement --------------------------------------------------------------------------------------------

    private void StickAutoFly(float seconds)
    {
        if (Hero.flyForbidMove) return;
        var speed = Hero.forwardFlySpeed + new Vector3(0, Hero.verticalFlySpeed, 0);
        float distance = speed.Length() * seconds;
        if (speed.Length() < 0.001f || !Hero.CallLua<bool>("canStickFly") || !Hero.ChangeState(ENTITY_STATE.STICK_MOVE))
        {
            Hero.StopFlyMove();
            return;
        }

        var direction = Vector3.Normalize(speed);
        Hero.ChangeFlyAnimDir(wingDir: true, entityDir: true, direction.Y);
        Hero.PlayFlySound();
        var way = direction * distance;
        if (!MoveUtil.CheckCanFlyForward(Hero, direction, distance, ref way)) return;
        var place = motor.Transform.Position + way;
        if (place.Y > sceneMaxY)
        {
            place.Y = sceneMaxY;
            WarnFlyOverMaxY();
        }

        motor.Transform.Position = place;
    }

    private void WarnFlyOverMaxY()
    {
        if (Time.RealTime - lastOverMaxYWarnTime < 1) return;
        lastOverMaxYWarnTime = Time.RealTime;
        Hero.CallLua("flyOverMaxY");
    }

    private static void Send(string message, object? body = null) => Facade.instance?.SendMessageCommand(message, body);

    // ---- Configuration by scripts ----------------------------------------------------------------------------

    public void InitFlyParams(LuaTable table)
    {
        flyRotateSpeedX = table.Get(nameof(flyRotateSpeedX), flyRotateSpeedX);
        flyRotateSpeedY = table.Get(nameof(flyRotateSpeedY), flyRotateSpeedY);
        flyAngularSpeed = table.Get(nameof(flyAngularSpeed), flyAngularSpeed);
        flyRotateXMin = table.Get(nameof(flyRotateXMin), flyRotateXMin);
        flyRotateXMax = table.Get(nameof(flyRotateXMax), flyRotateXMax);
        flyRotateYMin = table.Get(nameof(flyRotateYMin), flyRotateYMin);
        flyRotateYMax = table.Get(nameof(flyRotateYMax), flyRotateYMax);
        autoFlyRotateSpeedX = table.Get(nameof(autoFlyRotateSpeedX), autoFlyRotateSpeedX);
        autoFlyRotateSpeedY = table.Get(nameof(autoFlyRotateSpeedY), autoFlyRotateSpeedY);
        autoFlyRotateXMin = table.Get(nameof(autoFlyRotateXMin), autoFlyRotateXMin);
        autoFlyRotateXMax = table.Get(nameof(autoFlyRotateXMax), autoFlyRotateXMax);
        autoFlyRotateYMin = table.Get(nameof(autoFlyRotateYMin), autoFlyRotateYMin);
        autoFlyRotateYMax = table.Get(nameof(autoFlyRotateYMax), autoFlyRotateYMax);
        boostStraightDegree = table.Get(nameof(boostStraightDegree), boostStraightDegree);
        boostCameraShake = table.Get(nameof(boostCameraShake), boostCameraShake);
        boostCameraShakeStraight = table.Get(nameof(boostCameraShakeStraight), boostCameraShakeStraight);
    }

    public void SetFlyProperty(LuaTable table)
    {
        verticalFlyMax = table.Get(nameof(verticalFlyMax), verticalFlyMax);
        verticalFlySpeedUp = table.Get(nameof(verticalFlySpeedUp), verticalFlySpeedUp);
        verticalFlySpeedDown = table.Get(nameof(verticalFlySpeedDown), verticalFlySpeedDown);
        verticalBoostMax = table.Get(nameof(verticalBoostMax), verticalBoostMax);
        verticalBoostSpeedUp = table.Get(nameof(verticalBoostSpeedUp), verticalBoostSpeedUp);
        verticalBoostSpeedDown = table.Get(nameof(verticalBoostSpeedDown), verticalBoostSpeedDown);
        forwardFlyMax = table.Get(nameof(forwardFlyMax), forwardFlyMax);
        forwardFlySpeedUp = table.Get(nameof(forwardFlySpeedUp), forwardFlySpeedUp);
        forwardFlySpeedDown = table.Get(nameof(forwardFlySpeedDown), forwardFlySpeedDown);
        forwardBoostMax = table.Get(nameof(forwardBoostMax), forwardBoostMax);
        forwardBoostSpeedUp = table.Get(nameof(forwardBoostSpeedUp), forwardBoostSpeedUp);
        forwardBoostSpeedDown = table.Get(nameof(forwardBoostSpeedDown), forwardBoostSpeedDown);
    }
}
