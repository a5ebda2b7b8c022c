using Engine.Rendering;

namespace KX.Utility;

/// <summary>The way between the world and what cameras see of it.</summary>
internal static class CameraEx
{
    /// <summary>Leads from any place to the one that another camera sees at the same point of the picture, before the division by w.</summary>
    public static Matrix4x4 GetWayTo(this Camera camera, Camera other)
    {
        Matrix4x4.Invert(other.ViewMatrix * other.ProjectionMatrix, out var fromPicture);
        return camera.ViewMatrix * camera.ProjectionMatrix * fromPicture;
    }

    /// <summary>Whether a point is in view, though something may stand before it.</summary>
    public static bool Sees(this Camera camera, Vector3 point) => camera.WorldToViewportPoint(point) is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 };
}
