using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>How fog grows with the distance. The numbers are stored.</summary>
[Exposed]
public enum FogMode
{
    /// <summary>Evenly, from the start to the end.</summary>
    Linear = 1,
    Exponential = 2,
    ExponentialSquared = 3,
}

/// <summary>The air and the light that a scene stands in.</summary>
[Exposed, Record]
public sealed class RenderSettings
{
    private static RenderSettings current = new();

    /// <summary>Those of the scene that is shown. Loading a scene puts its own in their place.</summary>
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

    /// <summary>Bends the growth of linear fog: below 1 it is thick from near on, above 1 it keeps to the distance.</summary>
    [Exposed] public float FogPower = 1;
    [Exposed] public float FogDensity = 0.01f;

    /// <summary>The sky straight above; towards the horizon it fades into the colour of the fog.</summary>
    [Exposed] public Color SkyColor = new(0.32f, 0.55f, 0.82f);

    /// <summary>Light from above, from the side and from below, as colours that people pick.</summary>
    [Exposed] public Color AmbientSky = new(0.56f, 0.65f, 0.78f);
    [Exposed] public Color AmbientEquator = new(0.52f, 0.52f, 0.54f);
    [Exposed] public Color AmbientGround = new(0.36f, 0.32f, 0.28f);
    [Exposed] public float AmbientIntensity = 1;

    [Exposed] public float ReflectionIntensity = 1;

    /// <summary>What baked light is darkened to where a light that was baked throws a shadow.</summary>
    [Exposed] public Color SubtractiveShadowColor = new(0.42f, 0.478f, 0.627f);

    /// <summary>What is seen behind everything; without one, a sky in the colours of the ambient light and the sun.</summary>
    [Exposed] public Material? Sky;

    /// <summary>The light whose disc the sky shows and whose shadows count; without one, the strongest of its kind.</summary>
    [Exposed] public Light? Sun;
}
