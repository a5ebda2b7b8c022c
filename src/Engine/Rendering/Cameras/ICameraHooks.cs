namespace Engine.Rendering;

/// <summary>Render callbacks of the camera on the same object. A component implements those it needs.</summary>
public interface ICameraHooks
{
    /// <summary>Called before culling. The camera and other objects may still be moved.</summary>
    void OnBeforeCull()
    {
    }

    /// <summary>
    /// Called after <see cref="OnBeforeCull"/> of all cameras to be drawn, and before the first of them is drawn. Objects have their final
    /// positions for this frame.
    /// </summary>
    void OnBeforeDraw()
    {
    }

    void OnAfterDraw()
    {
    }
}
