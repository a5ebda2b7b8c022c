namespace Engine.Input;

/// <summary>What a held device feels. A desktop feels nothing: all is at rest, unless it is fed.</summary>
public static class Sensors
{
    /// <summary>In multiples of gravity, along the axes of the screen.</summary>
    public static Vector3 Acceleration { get; internal set; }

    public static bool HasAccelerometer { get; internal set; }

    public static bool HasGyroscope { get; internal set; }

    /// <summary>Whether the game wants to know how the device is turned.</summary>
    public static bool GyroscopeEnabled { get; set; }

    /// <summary>How the device is turned, while the gyroscope is on.</summary>
    public static Quaternion Attitude => GyroscopeEnabled ? attitude : Quaternion.Identity;

    /// <summary>The direction of gravity as the device sees it, while the gyroscope is on.</summary>
    public static Vector3 Gravity => GyroscopeEnabled ? gravity : default;

    /// <summary>How much of the screen a keyboard on it covers, in pixels from below.</summary>
    public static float KeyboardHeight { get; internal set; }

    public static bool CanVibrate => false;

    private static Quaternion attitude = Quaternion.Identity;
    private static Vector3 gravity;

    /// <summary>Shakes the device for a moment, where it can.</summary>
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
