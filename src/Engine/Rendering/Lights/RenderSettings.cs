using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>How fog increases with distance. The values are stored.</summary>
[Exposed]
public enum FogMode
{
    /// <summary>Linearly from <see cref="RenderSettings.FogStart"/> to <see cref="RenderSettings.FogEnd"/>.</summary>
    Linear = 1,
    Exponential = 2,
    ExponentialSquared = 3,
}

/// <summary>The settings of a scene for fog, sky and ambient light.</summary>
[Exposed, Record]
public sealed class RenderSettings
{
    private static RenderSettings current = new();

    /// <summary>The settings in use. A scene with a <see cref="SceneEnvironment"/> replaces them when it becomes the active one.</summary>
    [Exposed]
    public static RenderSettings Current
    {
        get => current;
        set => current = value ?? throw new ArgumentNullException(nameof(value));
    }

    [Exposed] public bool Fog;
    [Exposed] public Color FogColor = new(0.76f, 0.82f, 0.87f);
    [Exposed] public FogMode FogMode = FogMode.ExponentialSquared;
    [Exposed] public float FogStart;
    [Exposed] public float FogEnd = 300;

    /// <summary>The exponent of linear fog: below 1 it is already dense nearby, above 1 mostly in the distance.</summary>
    [Exposed] public float FogPower = 1;
    [Exposed] public float FogDensity = 0.01f;

    /// <summary>The sky colour at the zenith. Towards the horizon it fades to the fog colour.</summary>
    [Exposed] public Color SkyColor = new(0.32f, 0.55f, 0.82f);

    /// <summary>The ambient light from above, as an sRGB colour.</summary>
    [Exposed] public Color AmbientSky = new(0.56f, 0.65f, 0.78f);

    /// <summary>The ambient light from the sides, as an sRGB colour.</summary>
    [Exposed] public Color AmbientEquator = new(0.52f, 0.52f, 0.54f);

    /// <summary>The ambient light from below, as an sRGB colour.</summary>
    [Exposed] public Color AmbientGround = new(0.36f, 0.32f, 0.28f);
    [Exposed] public float AmbientIntensity = 1;

    [Exposed] public float ReflectionIntensity = 1;

    /// <summary>The darkest colour to which real-time shadows darken baked light. Passed to shaders; the built-in ones ignore it.</summary>
    [Exposed] public Color SubtractiveShadowColor = new(0.42f, 0.478f, 0.627f);

    /// <summary>The sky material; null for a built-in sky with <see cref="SkyColor"/>, the fog colour and the sun.</summary>
    [Exposed] public Material? Sky;

    /// <summary>The directional light that is shown as the sun and casts the main shadows; the strongest one if this is null or disabled.</summary>
    [Exposed] public Light? Sun;
}
