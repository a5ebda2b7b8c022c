/*
 * Copies components one by one between engine and solver types, without changing axes or scale, so
 * both sides share one world space.
 */
using Jitter2.LinearMath;

namespace Engine.Physics;

/// <summary>Converts between the engine's vectors and those of the physics solver.</summary>
internal static class JitterSpace
{
    public static JVector ToJitter(this Vector3 vector) => new(vector.X, vector.Y, vector.Z);

    public static Vector3 ToVector(this JVector vector) => new(vector.X, vector.Y, vector.Z);

    /// <summary>
    /// Nothing is normalized here, so a rotation that isn't of unit length is passed on as it is.
    /// </summary>
    public static JQuaternion ToJitter(this Quaternion rotation) => new(rotation.X, rotation.Y, rotation.Z, rotation.W);

    public static Quaternion ToQuaternion(this JQuaternion rotation) => new(rotation.X, rotation.Y, rotation.Z, rotation.W);
}
