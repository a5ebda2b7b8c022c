using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Changes the finished picture of the camera on the same object.</summary>
public interface IPictureHook
{
    /// <summary>Whether it would leave the picture as it is now: that spares copying it.</summary>
    bool IsIdle => false;

    /// <summary>Draws the picture from one texture into the other, changed or not.</summary>
    void OnPicture(RenderTexture source, RenderTexture target);
}
