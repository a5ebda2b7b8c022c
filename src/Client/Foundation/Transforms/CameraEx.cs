using Engine.Rendering;

namespace KX.Utility;

/// <summary>Projection and visibility of world positions for cameras.</summary>
internal static class CameraEx
{
    /// <summary>
    /// Returns a matrix that maps world positions so that <paramref name="other"/> shows the mapped position where <paramref name="camera"/> shows
    /// the original, at the same depth.
    /// </summary>
    /// <remarks>The mapped position is homogeneous: divide it by w.</remarks>
    public static Matrix4x4 GetReprojectionTo(this Camera camera, Camera other)
    {
        Matrix4x4.Invert(other.ViewMatrix * other.ProjectionMatrix, out var fromScreen);
        return camera.ViewMatrix * camera.ProjectionMatrix * fromScreen;
    }

    /// <summary>Whether a point lies within the camera's view, even if something occludes it or it is beyond the far plane.</summary>
    public static bool Sees(this Camera camera, Vector3 point) => camera.WorldToViewportPoint(point) is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 };
}
