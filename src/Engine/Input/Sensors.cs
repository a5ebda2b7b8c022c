namespace Engine.Input;

/// <summary>Accelerometer and gyroscope of a mobile device. A desktop has neither: there, only <see cref="InputFeed"/> sets their values.</summary>
public static class Sensors
{
    /// <summary>The acceleration in g, including gravity, along the axes of the screen.</summary>
    public static Vector3 Acceleration { get; internal set; }

    public static bool HasAccelerometer { get; internal set; }

    public static bool HasGyroscope { get; internal set; }

    /// <summary>Whether the game uses the gyroscope.</summary>
    public static bool GyroscopeEnabled { get; set; }

    /// <summary>The orientation of the device; the identity while the gyroscope is disabled.</summary>
    public static Quaternion Attitude => GyroscopeEnabled ? attitude : Quaternion.Identity;

    /// <summary>The direction of gravity relative to the device; zero while the gyroscope is disabled.</summary>
    public static Vector3 Gravity => GyroscopeEnabled ? gravity : default;

    /// <summary>The height of the on-screen keyboard in pixels; 0 on a desktop, which has none.</summary>
    public static float KeyboardHeight { get; internal set; }

    public static bool CanVibrate => false;

    private static Quaternion attitude = Quaternion.Identity;
    private static Vector3 gravity;

    /// <summary>Has no effect on a desktop, see <see cref="CanVibrate"/>.</summary>
    public static void Vibrate()
    {
    }

    internal static void Turn(Quaternion to, Vector3 down)
    {
        HasGyroscope = true;
        attitude = to;
        gravity = down;
    }

    internal static void Reset()
    {
        HasAccelerometer = HasGyroscope = GyroscopeEnabled = false;
        Acceleration = gravity = default;
        KeyboardHeight = 0;
        attitude = Quaternion.Identity;
    }
}
