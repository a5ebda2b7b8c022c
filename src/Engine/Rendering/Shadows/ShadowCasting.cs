namespace Engine.Rendering;

/// <summary>Whether a renderer casts shadows. The values are stored.</summary>
[Exposed]
public enum ShadowCasting
{
    Off = 0,
    On = 1,

    /// <summary>The same as <see cref="On"/>: the material determines whether back faces cast shadows.</summary>
    TwoSided = 2,

    /// <summary>The object itself is invisible.</summary>
    ShadowsOnly = 3,
}
