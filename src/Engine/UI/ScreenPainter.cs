using Engine.Graphics;
using Engine.Rendering;

namespace Engine.UI;

/// <summary>Draws canvases and tool windows over the finished frame, in pixels from the window's lower left corner.</summary>
internal static class ScreenPainter
{
    private static int clearedFrame = -1;
    private static readonly CommandBuffer commands = new("Interface over the screen");

    /// <summary>Begins drawing to the window. Without a camera, the first call of a frame also clears the window.</summary>
    public static void Begin()
    {
        commands.Clear();
        commands.SetRenderTarget(RenderTarget.Camera);
        var size = new Vector2(GraphicsDevice.ScreenWidth, GraphicsDevice.ScreenHeight);
        commands.SetViewport(new Rect(0, 0, size.X, size.Y));
        if (Camera.All.Count == 0 && clearedFrame != Time.FrameCount) commands.ClearTarget(depth: true, color: true, Color.Black);
        clearedFrame = Time.FrameCount;
        commands.SetViewProjection(Matrix4x4.Identity, Projection.Orthographic(0, size.X, 0, size.Y, -1e5f, 1e5f));
    }

    public static void Draw(CanvasMaterials look, in Matrix4x4 matrix)
    {
        for (int i = 0; i < look.Materials.Length; i++)
            if (look.Materials[i].OrNull() is { } material) commands.DrawMesh(look.Mesh, matrix, material, i, 0);
    }

    public static void End()
    {
        Targets.Output = null;
        CommandRunner.Run(commands);
    }
}
