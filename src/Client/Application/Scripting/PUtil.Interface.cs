using Engine.Graphics;
using Engine.Rendering;
using Engine.UI;
using KX.Game;
using KX.Manager;

namespace KX.Utility;

// Interface functions for scripts: rectangles, projection from the world to the screen, lines.
public static partial class PUtil
{
    // ---- Rectangles ------------------------------------------------------------------------------------------

    /// <summary>
    /// Anchors an object to an edge or corner of its parent, at an offset from there. With <see cref="AnchorType.Center"/>, it keeps its anchors.
    /// </summary>
    [Exposed]
    public static void SetAnchorPosition(GameObject target, AnchorType anchorType, Vector2 anchorOffset) =>
        ((RectTransform)target.Transform).AnchorTo(anchorType, anchorOffset);

    [Exposed]
    public static void SetAnchorPosition(GameObject target, int anchorType, Vector2 anchorOffset) =>
        SetAnchorPosition(target, (AnchorType)anchorType, anchorOffset);

    /// <summary>Copies anchors, position, size and pivot of <paramref name="sourceGo"/> to <paramref name="targetGo"/>.</summary>
    [Exposed]
    public static void UpdateRectTransform(GameObject sourceGo, GameObject targetGo) =>
        ((RectTransform)targetGo.Transform).CopyLayoutFrom((RectTransform)sourceGo.Transform);

    [Exposed] public static void GetSizeDeltaXY(RectTransform? rect, out float x, out float y) => rect.GetSizeDelta(out x, out y);

    // ---- World to screen -------------------------------------------------------------------------------------

    /// <summary>Transforms a point by a matrix, without the perspective division.</summary>
    [Exposed] public static Vector4 WorldToUI(Vector3 point, Matrix4x4 matrix) => Vector4.Transform(point, matrix);

    /// <summary>
    /// Returns where an object of the UI must be to cover a point of the world on the screen. Divide the result by its W. Zero if a camera is
    /// missing.
    /// </summary>
    [Exposed]
    public static Vector4 WorldToUI(Vector3 point, Camera? lookAtCamera, Camera? uiCamera) =>
        lookAtCamera && uiCamera ? WorldToUI(point, lookAtCamera.GetReprojectionTo(uiCamera)) : Vector4.Zero;

    [Exposed] public static bool InVisualField(Vector3 point, Camera? camera) => camera && camera.Sees(point);

    [Exposed] public static bool InVisualFieldNOGC(float x, float y, float z, Camera? camera) => InVisualField(new Vector3(x, y, z), camera);

    // ---- Lines -----------------------------------------------------------------------------------------------

    /// <summary>Sets the first two points of a line, in the plane z = 0, and adds them if they are missing.</summary>
    [Exposed]
    public static void DrawLine(LineRenderer lineRenderer, float startX, float startY, float endX, float endY)
    {
        lineRenderer.PointCount = Math.Max(lineRenderer.PointCount, 2);
        lineRenderer.SetPoint(0, new Vector3(startX, startY, 0));
        lineRenderer.SetPoint(1, new Vector3(endX, endY, 0));
    }

    /// <summary>Sets the points of a line to the shorter arc around a centre. The radius changes evenly if it differs at start and end.</summary>
    [Exposed]
    public static void DrawFanShapedLine(LineRenderer lineRenderer, float startX, float startY, float endX, float endY, float centerX, float centerY) =>
        lineRenderer.DrawArc(new Vector3(startX, startY, 0), new Vector3(endX, endY, 0), new Vector3(centerX, centerY, 0));

    // ---- Textures --------------------------------------------------------------------------------------------

    /// <summary>Returns the size of a texture in megabytes, at four bytes per pixel, whatever its format.</summary>
    [Exposed] public static double CalTextureMemory(Texture texture) => ResourceCache.MegabytesOf(texture);
}
