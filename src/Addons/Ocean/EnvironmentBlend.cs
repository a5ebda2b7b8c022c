namespace Addons.Ocean;

/// <summary>How transparent the sea is, so that the ground shows through. The numbers are stored.</summary>
[Exposed]
public enum EnvironmentBlend
{
    /// <summary>The deeper the water, the less transparent.</summary>
    Depth = 0,

    /// <summary>The same transparency everywhere.</summary>
    Alpha = 1,
    None = 2,
}
