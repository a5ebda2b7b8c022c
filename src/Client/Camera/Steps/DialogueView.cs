using Engine.Input;
using Scripting;

namespace KX.Game;

/// <summary>
/// Keeps the camera in place while <see cref="isInCloseUpDialog"/> is set. From <see cref="Start"/> to <see cref="End"/>, turning the device also
/// turns the camera around the speaker.
/// </summary>
internal sealed class DialogueView : ICameraStep
{
    private static readonly Quaternion baseIdentity = Mathx.Euler(90, 0, 0);

    private Vector3 rotateCenter;
    private float yawRestraint = 20, pitchRestraint = 20, gyroSensitive = 0.5f;
    private float deltaX, deltaY;
    private bool isCloseUp, isCalibrated;

    /// <summary>Applied to the device's orientation: the first removes its heading at the start, the second adds that of the camera.</summary>
    private Quaternion referanceRotation, cameraBase;
    private Quaternion gyroRotation;

    /// <summary>Whether a close-up dialogue is in progress, during which the camera doesn't follow the hero. Set by messages.</summary>
    public bool isInCloseUpDialog { get; set; }

    public void Start(LuaTable? table)
    {
        if (table is null) return;
        (yawRestraint, pitchRestraint) = (table.Get("yaw", 20f), table.Get("pitch", 20f));
        (rotateCenter, gyroSensitive) = (table.Get<Vector3>("center"), table.Get("gyroSensitive", 0.5f));
        (deltaX, deltaY, isCloseUp, isCalibrated) = (0, 0, true, false);
        Sensors.GyroscopeEnabled = true;
    }

    public void End() => Sensors.GyroscopeEnabled = isCloseUp = false;

    public bool Take(ref CameraShot shot, in CameraFrame frame)
    {
        if (!isInCloseUpDialog) return false;
        if (isCloseUp) TurnWithDevice(ref shot, frame.Seconds);
        return true;
    }

    private void TurnWithDevice(ref CameraShot shot, float seconds)
    {
        if (!isCalibrated) Calibrate(shot.Rotation);
        var last = Mathx.ToEuler(gyroRotation);
        gyroRotation = Quaternion.Lerp(gyroRotation, ReadDevice(), Mathx.ShareOf(0.2f, seconds));
        var now = Mathx.ToEuler(gyroRotation);

        // Rotation beyond the limits has to be turned back before the camera moves again.
        float pitch = Mathx.DeltaAngle(last.X, now.X) * gyroSensitive, yaw = Mathx.DeltaAngle(last.Y, now.Y) * gyroSensitive;
        (deltaX, deltaY) = (deltaX + pitch, deltaY + yaw);
        if (MathF.Abs(deltaX) <= pitchRestraint) shot.TurnAbout(rotateCenter, Vector3.Transform(Vector3.UnitX, shot.Rotation), pitch);
        if (MathF.Abs(deltaY) <= yawRestraint) shot.TurnAbout(rotateCenter, Vector3.UnitY, yaw);
    }

    private void Calibrate(Quaternion camera)
    {
        var down = Vector3.Transform(-Vector3.UnitZ, Sensors.Attitude) with { Z = 0 };
        var calibration = down == default ? Quaternion.Identity : Mathx.FromToRotation(Vector3.UnitY, down);
        var ahead = Vector3.Transform(Vector3.UnitZ, camera) with { Y = 0 };
        cameraBase = ahead == default ? Quaternion.Identity : Mathx.FromToRotation(Vector3.UnitZ, ahead);
        referanceRotation = Quaternion.Inverse(baseIdentity) * Quaternion.Inverse(calibration);
        gyroRotation = ReadDevice();
        isCalibrated = true;
    }

    /// <summary>Returns the device's orientation in world space. At the <see cref="Start"/>, its heading is that of the camera.</summary>
    private Quaternion ReadDevice()
    {
        var held = referanceRotation * Sensors.Attitude;
        return cameraBase * new Quaternion(held.X, held.Y, -held.Z, -held.W);
    }
}
