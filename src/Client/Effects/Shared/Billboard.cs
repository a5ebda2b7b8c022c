using Engine.Rendering;

namespace KX.Game;

/// <summary>Turns flat things to a camera. Asked behind the camera's own movement, or they trail it.</summary>
internal static class Billboard
{
    /// <summary>Shows the whole face, rolled by some degrees.</summary>
    public static void Camera(Transform flat, Camera camera, float roll = 0) => flat.Rotation = camera.Transform.Rotation * Mathx.AngleAxis(roll, Vector3.UnitZ);

    /// <summary>Keeps a long thing along its axis, and shows as much of its face as that allows. False when the camera looks along the axis.</summary>
    public static bool AboutAxis(Transform flat, Vector3 axis, Vector3 eye, out Quaternion rotation)
    {
        var way = Mathx.NormalizeOrZero(eye - flat.Position);
        float along = Vector3.Dot(axis, way);
        rotation = flat.Rotation;
        if (MathF.Abs(along) >= 0.9999f) return false;
        var part = axis * along;
        var across = way - part;
        rotation = Mathx.LookRotation(across, along > 0 ? Vector3.Cross(part, across) : Vector3.Cross(across, part));
        return true;
    }
}
