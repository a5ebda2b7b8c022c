namespace Engine.Rendering;

/// <summary>What a camera finds in its target when it begins. The numbers are stored.</summary>
[Exposed]
public enum CameraClear
{
    Sky = 1,
    SolidColor = 2,

    /// <summary>The picture stays, and everything is drawn over it.</summary>
    Depth = 3,
    Nothing = 4,
}
