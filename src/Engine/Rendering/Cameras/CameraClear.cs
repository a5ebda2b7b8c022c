namespace Engine.Rendering;

/// <summary>How a camera clears its target before drawing. The values are stored.</summary>
[Exposed]
public enum CameraClear
{
    Sky = 1,
    SolidColor = 2,

    /// <summary>Clears only the depth, so that the camera draws over the existing image.</summary>
    Depth = 3,
    Nothing = 4,
}
