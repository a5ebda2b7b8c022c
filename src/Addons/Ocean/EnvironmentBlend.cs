namespace Addons.Ocean;

/// <summary>How the sea lets the ground below it show. The numbers are stored.</summary>
[Exposed]
public enum EnvironmentBlend
{
    /// <summary>The deeper the water, the less.</summary>
    Depth = 0,

    /// <summary>Everywhere the same.</summary>
    Alpha = 1,
    None = 2,
}
