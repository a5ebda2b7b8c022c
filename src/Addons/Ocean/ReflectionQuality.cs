namespace Addons.Ocean;

/// <summary>What the sea reflects. The numbers are stored.</summary>
[Exposed]
public enum ReflectionQuality
{
    /// <summary>The scene, drawn once more from below.</summary>
    Scene = 0,

    /// <summary>A picture of the surroundings that was made ahead.</summary>
    CubeMap = 1,

    /// <summary>The colours of the sky.</summary>
    Plain = 2,
}
