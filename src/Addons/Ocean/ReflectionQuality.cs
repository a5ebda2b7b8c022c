namespace Addons.Ocean;

/// <summary>What the sea reflects. The numbers are stored.</summary>
[Exposed]
public enum ReflectionQuality
{
    /// <summary>The scene, rendered once more from a mirrored camera.</summary>
    Scene = 0,

    /// <summary>A prepared cube map of the surroundings.</summary>
    CubeMap = 1,

    /// <summary>Only the colours of the sky.</summary>
    Plain = 2,
}
