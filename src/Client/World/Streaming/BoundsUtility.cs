using Engine.Rendering;

namespace DynamicScene;

/// <summary>Checks whether boxes are in view, and whether one contains another.</summary>
internal static class BoundsUtility
{
    public static bool IsBoundsInCamera(Bounds box, Camera camera) => IsBoundsInCameraEx(box, camera, 0, 0, 0, 0);

    /// <summary>
    /// Returns whether a box may be in a camera's view. Each offset moves one edge of the view to the right or up: 1 is half its width or height.
    /// </summary>
    public static bool IsBoundsInCameraEx(Bounds box, Camera camera, float leftex, float rightex, float downex, float upex)
    {
        var toClip = camera.ViewMatrix * camera.ProjectionMatrix;
        int outside = ~0;
        for (int corner = 0; corner < 8; corner++)
        {
            var place = new Vector4((corner & 1) == 0 ? box.Min.X : box.Max.X, (corner & 2) == 0 ? box.Min.Y : box.Max.Y, (corner & 4) == 0 ? box.Min.Z : box.Max.Z, 1);
            outside &= ComputeOutCodeEx(place, toClip, leftex, rightex, downex, upex);
        }

        return outside == 0;
    }

    /// <summary>Returns a bit for each plane of the view frustum that a position is beyond: left, right, bottom, top, near, far.</summary>
    public static int ComputeOutCode(Vector4 place, in Matrix4x4 toClip) => ComputeOutCodeEx(place, toClip, 0, 0, 0, 0);

    public static int ComputeOutCodeEx(Vector4 place, in Matrix4x4 toClip, float leftex, float rightex, float downex, float upex)
    {
        var at = Vector4.Transform(place, toClip);
        return (at.X < (leftex - 1) * at.W ? 1 : 0)
            | (at.X > (rightex + 1) * at.W ? 2 : 0)
            | (at.Y < (downex - 1) * at.W ? 4 : 0)
            | (at.Y > (upex + 1) * at.W ? 8 : 0)
            | (at.Z < -at.W ? 16 : 0)
            | (at.Z > at.W ? 32 : 0);
    }

    public static bool IsBoundsContainsAnotherBounds(Bounds outer, Bounds inner) => outer.Contains(inner.Min) && outer.Contains(inner.Max);
}
