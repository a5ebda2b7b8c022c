using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Changes the finished picture of the camera on the same object.</summary>
public interface IPictureHook
{
    /// <summary>Draws the picture from one texture into the other, changed or not.</summary>
    void OnPicture(RenderTexture source, RenderTexture target);
}
