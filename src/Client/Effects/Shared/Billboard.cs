using Engine.Rendering;

namespace KX.Game;

/// <summary>Orients billboards towards a camera. Must be called after the camera has moved, or they lag behind.</summary>
internal static class Billboard
{
    /// <summary>Turns an object parallel to the image plane of the camera, with a roll in degrees.</summary>
    public static void FaceCamera(Transform billboard, Camera camera, float roll = 0) => billboard.Rotation = camera.Transform.Rotation * Mathx.AngleAxis(roll, Vector3.UnitZ);

    /// <summary>
    /// Calculates how to rotate a billboard around a fixed axis, so that its +z side faces the eye. Returns false and the current rotation if the eye
    /// is on the axis.
    /// </summary>
    /// <param name="axis">The direction in which the billboard's -x axis points.</param>
    public static bool TryGetFacingRotation(Transform billboard, Vector3 axis, Vector3 eye, out Quaternion rotation)
    {
        var way = Mathx.NormalizeOrZero(eye - billboard.Position);
        float along = Vector3.Dot(axis, way);
        rotation = billboard.Rotation;
        if (MathF.Abs(along) >= 0.9999f) return false;
        var across = way - (axis * along);
        rotation = Mathx.LookRotation(across, Vector3.Cross(axis, across));
        return true;
    }
}
