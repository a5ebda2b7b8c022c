namespace Engine.Rendering;

/// <summary>Told about the drawing of the camera on the same object. A component fills in what it needs.</summary>
public interface ICameraHooks
{
    /// <summary>The last chance to move the camera, or anything else, for this picture.</summary>
    void OnBeforeCull()
    {
    }

    /// <summary>Everything stands where it will be drawn.</summary>
    void OnBeforeDraw()
    {
    }

    void OnAfterDraw()
    {
    }
}
