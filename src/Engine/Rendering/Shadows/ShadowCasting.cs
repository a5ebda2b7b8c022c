namespace Engine.Rendering;

/// <summary>Whether a renderer casts shadows. The values are stored.</summary>
[Exposed]
public enum ShadowCasting
{
    Off = 0,
    On = 1,

    /// <summary>Back faces cast shadows too, for thin objects.</summary>
    TwoSided = 2,

    /// <summary>The object itself is invisible.</summary>
    ShadowsOnly = 3,
}
