using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>An image effect (post-processing) on the rendered image of the camera on the same object.</summary>
public interface IImageEffect
{
    /// <summary>Whether the effect would leave the image unchanged now. It is skipped then, which saves a copy.</summary>
    bool IsIdle => false;

    /// <summary>Whether the effect reads the depth of the image.</summary>
    bool NeedsDepth => false;

    /// <summary>Draws the image with the effect from one texture into the other, or copies it if it remains unchanged.</summary>
    void DrawEffect(RenderTexture source, RenderTexture target);
}
