using Engine.Input;
using Scripting;

namespace KX.Entites;

/// <summary>A platform that tilts with the player's device or as scripts request. A ball may roll on it.</summary>
[Exposed]
public class EntityTerrace : Entity
{
    /// <summary>The platform within this many degrees of its target, and the ball within this many metres, count as at rest.</summary>
    private const float RestTolerance = 0.01f;

    private Vector3 syncBallTarget;
    private Quaternion syncBallRotation = Quaternion.Identity;

    /// <summary>The requested sideways tilt in degrees, towards which the platform moves.</summary>
    [Exposed] public float inclineX { get; set; }

    /// <summary>The requested forward tilt in degrees, towards which the platform moves.</summary>
    [Exposed] public float inclineY { get; set; }

    [Exposed] public Transform? SyncBall { get; set; }

    /// <summary>Whether tilting this device tilts the platform, while <see cref="canIncline"/> is set.</summary>
    [Exposed] public bool isBoss { get; set; }

    [Exposed] public bool canIncline { get; set; }

    public float tiltLimit { get; set; }

    /// <summary>How fast the platform approaches the requested tilt, as a fraction of the remaining angle per second.</summary>
    public float inclineSpeed { get; set; } = 3;

    public float syncBallSpeed { get; set; } = 10;

    /// <summary>The tilt in degrees when the device measures an acceleration of 1 g.</summary>
    public float angleFactor { get; set; } = 40;

    private Vector3 TargetAngles => new(inclineY, 0, inclineX);

    public override void OnCreateEntity(LuaTable proxy)
    {
        base.OnCreateEntity(proxy);
        (inclineX, inclineY, tiltLimit) = (GetField("inclineX", 0), GetField("inclineY", 0), GetField("tiltAngle", 20f));
        positionAgent!.LocalEulerAngles = TargetAngles;
    }

    protected override void OnFrame()
    {
        if (!positionAgent) return;
        if (isBoss && canIncline) ReadSensor();
        Tilt();
        MoveBall();
    }

    private void ReadSensor()
    {
        var held = Sensors.Acceleration * angleFactor;
        (inclineX, inclineY) = (Math.Clamp(-held.X, -tiltLimit, tiltLimit), Math.Clamp(held.Y, -tiltLimit, tiltLimit));
    }

    private void Tilt()
    {
        Vector3 now = GetCurrentIncline(), target = TargetAngles;
        var missing = new Vector3(Mathx.DeltaAngle(now.X, target.X), Mathx.DeltaAngle(now.Y, target.Y), Mathx.DeltaAngle(now.Z, target.Z));
        if (missing.Length() <= RestTolerance) return;
        positionAgent!.LocalRotation = Quaternion.Slerp(positionAgent.LocalRotation, Mathx.Euler(target), MathF.Min(1, Time.DeltaTime * inclineSpeed));
        now = GetCurrentIncline();
        CallLua("checkPlayerHeight");
        CallLua("updatePlayerTilt", now.X, now.Z);
    }

    private void MoveBall()
    {
        if (!SyncBall || Vector3.Distance(SyncBall.LocalPosition, syncBallTarget) <= RestTolerance) return;
        float fraction = MathF.Min(1, Time.DeltaTime * syncBallSpeed);
        SyncBall.LocalPosition = Vector3.Lerp(SyncBall.LocalPosition, syncBallTarget, fraction);
        SyncBall.LocalRotation = Quaternion.Slerp(SyncBall.LocalRotation, syncBallRotation, fraction);
    }

    /// <summary>Sets the local position and rotation towards which the ball moves.</summary>
    [Exposed]
    public void SyncBallPosition(float x, float y, float z, float rx, float ry, float rz, float rw) =>
        (syncBallTarget, syncBallRotation) = (new Vector3(x, y, z), new Quaternion(rx, ry, rz, rw));

    [Exposed] public Vector3 GetCurrentIncline() => positionAgent.OrNull()?.LocalEulerAngles ?? default;

    [Exposed] public Vector3 GetCurrentBallPosition() => SyncBall.OrNull()?.LocalPosition ?? default;

    /// <summary>Deactivates the object "Ground", on which players stand until this platform exists.</summary>
    [Exposed] public void DisableTempGround() => GameObject.Find("Ground").OrNull()?.SetActive(false);
}

/// <summary>An object on a tilting platform.</summary>
[Exposed]
public class EntityTerraceItem : Entity
{
    [Exposed]
    public void InitPosition()
    {
        if (positionAgent) positionAgent.Position = GetField("position", Vector3.Zero);
    }
}
