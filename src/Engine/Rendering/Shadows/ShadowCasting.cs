namespace Engine.Rendering;

/// <summary>Whether a renderer throws shadows. The numbers are stored.</summary>
[Exposed]
public enum ShadowCasting
{
    Off = 0,
    On = 1,

    /// <summary>Thin things throw them from their inner side too.</summary>
    TwoSided = 2,

    /// <summary>The thing itself is not seen.</summary>
    ShadowsOnly = 3,
}
