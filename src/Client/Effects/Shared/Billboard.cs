using Engine.Rendering;

namespace KX.Game;

/// <summary>Turns billboards to a camera. Must be called after the camera has moved, or they lag behind.</summary>
internal static class Billboard
{
    /// <summary>Turns an object to face the camera, with a roll in degrees.</summary>
    public static void Camera(Transform flat, Camera camera, float roll = 0) => flat.Rotation = camera.Transform.Rotation * Mathx.AngleAxis(roll, Vector3.UnitZ);

    /// <summary>Turns a stretched object around its axis towards the camera. Returns false when the camera looks along the axis.</summary>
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
