using System.Runtime.CompilerServices;

namespace Engine.Maths;

/// <summary>Angles, rotations and easing, in degrees and in the game's left-handed space.</summary>
public static class Mathx
{
    public const float DegreesToRadians = MathF.PI / 180;
    public const float RadiansToDegrees = 180 / MathF.PI;

    // ---- Numbers ---------------------------------------------------------------------------------------------

    public static float Lerp(float from, float to, float t) => from + ((to - from) * Math.Clamp(t, 0, 1));

    /// <summary>Returns the fraction of the way between two numbers at which a value lies, clamped to 0 to 1; 0 when both are equal.</summary>
    public static float InverseLerp(float from, float to, float value) =>
        from == to ? 0 : Math.Clamp((value - from) / (to - from), 0, 1);

    /// <summary>Eases in and out: maps linear progress, 0 to 1, to progress that starts and ends slowly.</summary>
    public static float SmoothStep(float t) => Math.Clamp(t, 0, 1) is var x ? x * x * (3 - (2 * x)) : 0;

    public static float Repeat(float value, float length) =>
        Math.Clamp(value - (MathF.Floor(value / length) * length), 0, length);

    public static float PingPong(float value, float length) => length - MathF.Abs(Repeat(value, length * 2) - length);

    /// <summary>Whether two numbers differ by a millionth of the larger one at most.</summary>
    public static bool Approximately(float a, float b) =>
        MathF.Abs(b - a) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(a), MathF.Abs(b)), float.Epsilon * 8);

    public static float MoveTowards(float from, float to, float maxStep) =>
        MathF.Abs(to - from) <= maxStep ? to : from + (MathF.Sign(to - from) * maxStep);

    /// <summary>Converts an interpolation factor per frame, meant for 30 frames a second, to a frame of another duration.</summary>
    /// <param name="seconds">The duration of the frame.</param>
    public static float ShareOf(float perFrame, float seconds) => 1 - MathF.Pow(1 - Math.Clamp(perFrame, 0, 1), seconds * 30);

    /// <summary>
    /// Moves towards a target like a critically damped spring. From rest, it covers about 60 % of the distance in <paramref name="smoothTime"/>.
    /// </summary>
    /// <param name="velocity">The current velocity, which the caller keeps between the calls.</param>
    public static float SmoothDamp(float from, float to, ref float velocity, float smoothTime, float deltaTime, float maxSpeed = float.MaxValue)
    {
        smoothTime = MathF.Max(0.0001f, smoothTime);
        float omega = 2 / smoothTime;
        float decay = Decay(omega * deltaTime);
        float limit = maxSpeed * smoothTime;
        float change = Math.Clamp(from - to, -limit, limit);
        float target = from - change;
        float pull = (velocity + (omega * change)) * deltaTime;
        velocity = (velocity - (omega * pull)) * decay;
        float result = target + ((change + pull) * decay);
        if (to - from > 0 != result > to) return result;
        velocity = 0;
        return to;
    }

    // ---- Angles ----------------------------------------------------------------------------------------------

    /// <summary>Returns the smallest rotation that leads from one angle to another, -180 to 180.</summary>
    public static float DeltaAngle(float from, float to)
    {
        float delta = Repeat(to - from, 360);
        return delta > 180 ? delta - 360 : delta;
    }

    public static float LerpAngle(float from, float to, float t) => from + (DeltaAngle(from, to) * Math.Clamp(t, 0, 1));

    // ---- Vectors ---------------------------------------------------------------------------------------------

    /// <summary>Returns the vector with length 1, or zero when it is too short to have a direction.</summary>
    public static Vector3 NormalizeOrZero(Vector3 vector)
    {
        float length = vector.Length();
        return length > 1e-5f ? vector / length : Vector3.Zero;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Vector3 DivideOrZero(Vector3 vector, Vector3 by) => new(
        by.X == 0 ? 0 : vector.X / by.X,
        by.Y == 0 ? 0 : vector.Y / by.Y,
        by.Z == 0 ? 0 : vector.Z / by.Z);

    /// <summary>Whether two positions are less than 0.00001 apart: the tolerance that the game's rules expect.</summary>
    public static bool AreEqual(Vector3 a, Vector3 b) => Vector3.DistanceSquared(a, b) < 1e-10f;

    /// <summary>Returns the angle between two directions in degrees, 0 to 180.</summary>
    public static float Angle(Vector3 from, Vector3 to)
    {
        float lengths = MathF.Sqrt(from.LengthSquared() * to.LengthSquared());
        return lengths < 1e-15f ? 0 : MathF.Acos(Math.Clamp(Vector3.Dot(from, to) / lengths, -1, 1)) * RadiansToDegrees;
    }

    public static Vector3 ProjectOnPlane(Vector3 vector, Vector3 normal)
    {
        float square = normal.LengthSquared();
        return square < 1e-15f ? vector : vector - (normal * (Vector3.Dot(vector, normal) / square));
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Vector3 NearestOnSegment(Vector3 point, Vector3 from, Vector3 to)
    {
        var along = to - from;
        float square = along.LengthSquared();
        return square == 0 ? from : from + (along * Math.Clamp(Vector3.Dot(point - from, along) / square, 0, 1));
    }

    public static Vector3 MoveTowards(Vector3 from, Vector3 to, float maxStep)
    {
        var offset = to - from;
        float distance = offset.Length();
        return distance <= maxStep || distance == 0 ? to : from + (offset / distance * maxStep);
    }

    /// <summary>Rotates a vector towards another, by a limited angle and change of length.</summary>
    public static Vector3 RotateTowards(Vector3 from, Vector3 to, float maxDegrees, float maxLengthChange)
    {
        float fromLength = from.Length(), toLength = to.Length();
        if (fromLength < 1e-6f || toLength < 1e-6f) return MoveTowards(from, to, maxLengthChange);
        float angle = Angle(from, to);
        float t = angle < 1e-4f ? 1 : MathF.Min(1, maxDegrees / angle);
        return Slerp(from / fromLength, to / toLength, t) * MoveTowards(fromLength, toLength, maxLengthChange);
    }

    /// <summary>Spherical interpolation: rotates one vector into another at a constant rate, and interpolates their lengths.</summary>
    public static Vector3 Slerp(Vector3 from, Vector3 to, float t)
    {
        t = Math.Clamp(t, 0, 1);
        float fromLength = from.Length(), toLength = to.Length();
        if (fromLength < 1e-6f || toLength < 1e-6f) return Vector3.Lerp(from, to, t);
        var start = from / fromLength;
        var axis = Vector3.Cross(start, to / toLength);
        if (axis.LengthSquared() < 1e-12f)
        {
            if (Vector3.Dot(start, to) > 0) return Vector3.Lerp(from, to, t);
            axis = AnyPerpendicular(start);
        }

        return Vector3.Transform(start, AngleAxis(Angle(from, to) * t, axis)) * (fromLength + ((toLength - fromLength) * t));
    }

    /// <summary>Returns a point between two others on a Catmull-Rom spline; the neighbours on both sides determine its curvature.</summary>
    public static Vector3 Spline(Vector3 before, Vector3 from, Vector3 to, Vector3 after, float t) =>
        0.5f * ((2 * from) + ((to - before) * t) + (((2 * before) - (5 * from) + (4 * to) - after) * t * t) + (((3 * from) - before - (3 * to) + after) * t * t * t));

    public static Vector3 SmoothDamp(Vector3 from, Vector3 to, ref Vector3 velocity, float smoothTime, float deltaTime, float maxSpeed = float.MaxValue)
    {
        smoothTime = MathF.Max(0.0001f, smoothTime);
        float omega = 2 / smoothTime;
        float decay = Decay(omega * deltaTime);
        var change = from - to;
        float limit = maxSpeed * smoothTime;
        float distance = change.Length();
        if (distance > limit) change *= limit / distance;
        var target = from - change;
        var pull = (velocity + (omega * change)) * deltaTime;
        velocity = (velocity - (omega * pull)) * decay;
        var result = target + ((change + pull) * decay);
        if (Vector3.Dot(to - from, result - to) <= 0) return result;
        velocity = Vector3.Zero;
        return to;
    }

    // ---- Rotations -------------------------------------------------------------------------------------------

    /// <summary>Converts Euler angles in degrees to a rotation, applied in the order z, x, y.</summary>
    public static Quaternion Euler(float x, float y, float z) =>
        Quaternion.CreateFromYawPitchRoll(y * DegreesToRadians, x * DegreesToRadians, z * DegreesToRadians);

    public static Quaternion Euler(Vector3 degrees) => Euler(degrees.X, degrees.Y, degrees.Z);

    /// <summary>Converts a rotation to Euler angles in degrees, each 0 to 360. <see cref="Euler(Vector3)"/> converts them back.</summary>
    public static Vector3 ToEuler(Quaternion rotation)
    {
        var forward = Vector3.Transform(Vector3.UnitZ, rotation);
        var right = Vector3.Transform(Vector3.UnitX, rotation);
        float pitch = MathF.Asin(Math.Clamp(-forward.Y, -1, 1));
        float yaw, roll;
        if (MathF.Abs(forward.Y) > 0.99999f)
        {
            // Gimbal lock: looking straight up or down, yaw and roll rotate about the same axis. Assign it all to yaw.
            yaw = MathF.Atan2(-right.Z, right.X);
            roll = 0;
        }
        else
        {
            yaw = MathF.Atan2(forward.X, forward.Z);
            roll = MathF.Atan2(right.Y, Vector3.Transform(Vector3.UnitY, rotation).Y);
        }

        return new Vector3(ToPositiveDegrees(pitch), ToPositiveDegrees(yaw), ToPositiveDegrees(roll));
    }

    public static Quaternion AngleAxis(float degrees, Vector3 axis) =>
        axis.LengthSquared() < 1e-12f
            ? Quaternion.Identity
            : Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), degrees * DegreesToRadians);

    /// <summary>Returns the rotation that turns +z to <paramref name="forward"/>, and +y as close as possible to <paramref name="up"/>.</summary>
    public static Quaternion LookRotation(Vector3 forward, Vector3 up)
    {
        if (forward.LengthSquared() < 1e-12f) return Quaternion.Identity;
        forward = Vector3.Normalize(forward);
        var right = Vector3.Cross(up, forward);
        if (right.LengthSquared() < 1e-10f) return FromToRotation(Vector3.UnitZ, forward);
        right = Vector3.Normalize(right);
        up = Vector3.Cross(forward, right);
        return Quaternion.CreateFromRotationMatrix(new Matrix4x4(
            right.X, right.Y, right.Z, 0,
            up.X, up.Y, up.Z, 0,
            forward.X, forward.Y, forward.Z, 0,
            0, 0, 0, 1));
    }

    public static Quaternion LookRotation(Vector3 forward) => LookRotation(forward, Vector3.UnitY);

    /// <summary>Returns the shortest rotation from one direction to another.</summary>
    public static Quaternion FromToRotation(Vector3 from, Vector3 to)
    {
        var start = NormalizeOrZero(from);
        var end = NormalizeOrZero(to);
        float dot = Vector3.Dot(start, end);
        if (dot < -0.99999f) return AngleAxis(180, AnyPerpendicular(start));
        var axis = Vector3.Cross(start, end);
        return Quaternion.Normalize(new Quaternion(axis, 1 + dot));
    }

    /// <summary>Returns the angle between two rotations in degrees, 0 to 180.</summary>
    public static float Angle(Quaternion from, Quaternion to)
    {
        float dot = MathF.Min(MathF.Abs(Quaternion.Dot(from, to)), 1);
        return dot > 0.999999f ? 0 : MathF.Acos(dot) * 2 * RadiansToDegrees;
    }

    public static Quaternion RotateTowards(Quaternion from, Quaternion to, float maxDegrees)
    {
        float angle = Angle(from, to);
        return angle == 0 ? to : Quaternion.Slerp(from, to, MathF.Min(1, maxDegrees / angle));
    }

    /// <summary>Returns any direction perpendicular to the given one.</summary>
    private static Vector3 AnyPerpendicular(Vector3 direction) =>
        Vector3.Normalize(Vector3.Cross(direction, MathF.Abs(direction.X) < 0.9f ? Vector3.UnitX : Vector3.UnitY));

    private static float ToPositiveDegrees(float radians)
    {
        float degrees = radians * RadiansToDegrees;
        if (degrees < 0) degrees += 360;
        return degrees >= 360 ? 0 : degrees;
    }

    /// <summary>Approximates e^-x by the rational function that is usual for damped springs.</summary>
    private static float Decay(float x) => 1 / (1 + x + (0.48f * x * x) + (0.235f * x * x * x));
}
