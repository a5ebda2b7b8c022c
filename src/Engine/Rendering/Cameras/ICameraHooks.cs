namespace Engine.Rendering;

/// <summary>Render callbacks of the camera on the same object. A component implements those it needs.</summary>
public interface ICameraHooks
{
    /// <summary>Called before culling: the last chance to move the camera or other objects in this frame.</summary>
    void OnBeforeCull()
    {
    }

    /// <summary>Called after <see cref="OnBeforeCull"/> of all cameras: objects have their final positions for this frame.</summary>
    void OnBeforeDraw()
    {
    }

    void OnAfterDraw()
    {
    }
}
