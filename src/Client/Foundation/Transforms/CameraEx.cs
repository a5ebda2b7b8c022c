using Engine.Rendering;

namespace KX.Utility;

/// <summary>Projection and visibility of world positions for cameras.</summary>
internal static class CameraEx
{
    /// <summary>Returns the matrix from a world position to the world position at the same screen point of another camera.</summary>
    /// <remarks>The result is homogeneous: divide it by w.</remarks>
    public static Matrix4x4 GetReprojectionTo(this Camera camera, Camera other)
    {
        Matrix4x4.Invert(other.ViewMatrix * other.ProjectionMatrix, out var fromScreen);
        return camera.ViewMatrix * camera.ProjectionMatrix * fromScreen;
    }

    /// <summary>Whether a point is on screen, even if something occludes it.</summary>
    public static bool Sees(this Camera camera, Vector3 point) => camera.WorldToViewportPoint(point) is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 };
}
