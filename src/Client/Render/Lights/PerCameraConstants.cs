/*
 * Derives one camera's size, depth and matrix values and writes them to global shader properties.
 * Update takes the clip planes, position and orthographic settings from the camera, but the pixel
 * size, render scale and matrices from the context status. Globals hold one value at a time, so
 * each call replaces the previous camera's.
 */
using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>Sets the shader globals of a camera: screen size, depth parameters and matrices.</summary>
public static class PerCameraConstants
{
    private static readonly PropertyId scaledScreenParams = "_ScaledScreenParams";
    private static readonly PropertyId worldSpaceCameraPos = "_WorldSpaceCameraPos";
    private static readonly PropertyId screenParams = "_ScreenParams";
    private static readonly PropertyId zBufferParams = "_ZBufferParams";
    private static readonly PropertyId projectionParams = "_ProjectionParams";
    private static readonly PropertyId inverseViewProjection = "_InverseViewProjection";
    private static readonly PropertyId orthoParams = "_OrthoParams";
    private static readonly PropertyId worldToCamera = "_WorldToCamera";
    private static readonly PropertyId cameraToWorld = "_CameraToWorld";

    public static void Update(Camera camera, in ContextStatus status)
    {
        float width = status.pixelRect.Width, height = status.pixelRect.Height, scale = status.renderScale;
        float near = camera.Near, far = camera.Far;
        // A plane at 0 gives a reciprocal of 0 instead of infinity, which would spread into the
        // depth parameters.
        float perNear = Mathx.Approximately(near, 0) ? 0 : 1 / near, perFar = Mathx.Approximately(far, 0) ? 0 : 1 / far;
        float ratio = far * perNear;

        ShaderGlobals.SetVector(scaledScreenParams, new Vector4(scale * width, scale * height, 1 + (1 / (scale * width)), 1 + (1 / (scale * height))));
        HeroVisibilityMask.Publish(status, new Vector2(width, height) * scale);
        ShaderGlobals.SetVector(worldSpaceCameraPos, new Vector4(camera.Transform.Position, 0));
        ShaderGlobals.SetVector(screenParams, new Vector4(width, height, 1 + (1 / width), 1 + (1 / height)));
        // With near 0.5 and far 100 this is (-199, 200, -1.99, 2): 1 / (z * d + w) yields 0.5 at
        // depth d = 0 and 100 at d = 1.
        ShaderGlobals.SetVector(zBufferParams, new Vector4(1 - ratio, ratio, (1 - ratio) * perFar, ratio * perFar));
        ShaderGlobals.SetVector(projectionParams, new Vector4(1, near, far, perFar));
        // The view matrix stands first because vectors are multiplied from the left; the inverse
        // leads from clip space back to the world.
        Matrix4x4.Invert(status.viewMatrix * status.projectionMatrix, out var back);
        ShaderGlobals.SetMatrix(inverseViewProjection, back);
        ShaderGlobals.SetVector(orthoParams, new Vector4(width / height * camera.OrthographicSize, camera.OrthographicSize, 0, camera.IsOrthographic ? 1 : 0));

        // In these two matrices the camera looks along +z, like all other objects.
        var view = status.viewMatrix * Matrix4x4.CreateScale(1, 1, -1);
        // Inverts the flipped matrix, not status.viewMatrix, so that the two published matrices
        // undo each other.
        Matrix4x4.Invert(view, out var world);
        ShaderGlobals.SetMatrix(worldToCamera, view);
        ShaderGlobals.SetMatrix(cameraToWorld, world);
    }
}
