using Engine.Graphics;
using Engine.Rendering;
using Engine.UI;
using KX.Game;
using KX.Manager;

namespace KX.Utility;

// The interface, and the way between the world and the picture.
public static partial class PUtil
{
    // ---- Rectangles ------------------------------------------------------------------------------------------

    /// <summary>Pins an object to an edge or corner of its parent, at an offset from there. It keeps its size.</summary>
    [Exposed]
    public static void SetAnchorPosition(GameObject target, AnchorType anchorType, Vector2 anchorOffset) =>
        ((RectTransform)target.Transform).Pin(anchorType, anchorOffset);

    [Exposed]
    public static void SetAnchorPosition(GameObject target, int anchorType, Vector2 anchorOffset) =>
        SetAnchorPosition(target, (AnchorType)anchorType, anchorOffset);

    /// <summary>Places a rectangle within its parent as another one lies in its own.</summary>
    [Exposed]
    public static void UpdateRectTransform(GameObject sourceGo, GameObject targetGo) =>
        ((RectTransform)targetGo.Transform).LieLike((RectTransform)sourceGo.Transform);

    [Exposed] public static void GetSizeDeltaXY(RectTransform? rect, out float x, out float y) => rect.GetSizeDelta(out x, out y);

    // ---- From the world to the picture -----------------------------------------------------------------------

    /// <summary>Takes a point through a matrix, without the division that a perspective needs.</summary>
    [Exposed] public static Vector4 WorldToUI(Vector3 point, Matrix4x4 matrix) => Vector4.Transform(point, matrix);

    /// <summary>The point at which the interface's camera sees what the other camera sees at a place of the world.</summary>
    [Exposed]
    public static Vector4 WorldToUI(Vector3 point, Camera? lookAtCamera, Camera? uiCamera) =>
        lookAtCamera && uiCamera ? WorldToUI(point, lookAtCamera.GetWayTo(uiCamera)) : Vector4.Zero;

    [Exposed] public static bool InVisualField(Vector3 point, Camera? camera) => camera && camera.Sees(point);

    [Exposed] public static bool InVisualFieldNOGC(float x, float y, float z, Camera? camera) => InVisualField(new Vector3(x, y, z), camera);

    // ---- Lines -----------------------------------------------------------------------------------------------

    /// <summary>Moves the first two points of a line, which has them from now on.</summary>
    [Exposed]
    public static void DrawLine(LineRenderer lineRenderer, float startX, float startY, float endX, float endY)
    {
        lineRenderer.PointCount = Math.Max(lineRenderer.PointCount, 2);
        lineRenderer.SetPoint(0, new Vector3(startX, startY, 0));
        lineRenderer.SetPoint(1, new Vector3(endX, endY, 0));
    }

    /// <summary>Draws an arc around a centre, which also leads from one distance to another.</summary>
    [Exposed]
    public static void DrawFanShapedLine(LineRenderer lineRenderer, float startX, float startY, float endX, float endY, float centerX, float centerY) =>
        lineRenderer.DrawArc(new Vector3(startX, startY, 0), new Vector3(endX, endY, 0), new Vector3(centerX, centerY, 0));

    // ---- Pictures --------------------------------------------------------------------------------------------

    /// <summary>The megabytes of a picture with four bytes a pixel, whatever its format.</summary>
    [Exposed] public static double CalTextureMemory(Texture texture) => ResourceCache.MegabytesOf(texture);
}
