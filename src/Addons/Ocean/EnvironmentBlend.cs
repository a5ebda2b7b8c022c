namespace Addons.Ocean;

/// <summary>What the transparency of the sea depends on. The numbers are stored.</summary>
[Exposed]
public enum EnvironmentBlend
{
    /// <summary>The deeper the water, the less transparent the sea.</summary>
    Depth = 0,

    /// <summary>The sea has the same transparency at every depth.</summary>
    Alpha = 1,
    /// <summary>The sea is opaque.</summary>
    None = 2,
}
