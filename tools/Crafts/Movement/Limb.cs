namespace Crafts.Movement;

/// <summary>Inverse kinematics for limbs of two bones.</summary>
public static class Limb
{
    /// <summary>
    /// Returns the position of the middle joint when the end of the limb is at the target. If that is too far away, the limb is nearly straight.
    /// </summary>
    /// <param name="upper">The length of the first bone.</param>
    /// <param name="lower">The length of the second bone.</param>
    /// <param name="towards">The direction in which the joint bends.</param>
    public static Vector3 FindJoint(Vector3 start, Vector3 target, float upper, float lower, Vector3 towards)
    {
        var way = target - start;
        float distance = Math.Clamp(way.Length(), MathF.Abs(upper - lower) + 0.001f, (upper + lower) * 0.9995f);
        way = Vector3.Normalize(way);
        float along = ((upper * upper) - (lower * lower) + (distance * distance)) / (2 * distance);
        var bulge = Mathx.NormalizeOrZero(towards - (way * Vector3.Dot(towards, way)));
        return start + (way * along) + (bulge * MathF.Sqrt(MathF.Max((upper * upper) - (along * along), 0)));
    }

    /// <summary>
    /// Returns the rotation that points a bone in a direction, and turns its front towards <paramref name="front"/> as far as possible.
    /// </summary>
    /// <param name="rest">The direction of the bone in the rest pose, where its front points to +z.</param>
    public static Quaternion Aim(Vector3 rest, Vector3 direction, Vector3 front) =>
        Frame(direction, front) * Quaternion.Conjugate(Frame(rest, Vector3.UnitZ));

    private static Quaternion Frame(Vector3 along, Vector3 front) => Mathx.LookRotation(front - (Vector3.Normalize(along) * Vector3.Dot(front, Vector3.Normalize(along))), -along);
}
