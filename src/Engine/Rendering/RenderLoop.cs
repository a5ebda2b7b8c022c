namespace Engine.Rendering;

/// <summary>Has the cameras drawn in each frame.</summary>
public static class RenderLoop
{
    internal static void Render(Camera camera)
    {
    }
}
