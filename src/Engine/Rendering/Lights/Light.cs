namespace Engine.Rendering;

/// <summary>The type of a light. The values are stored.</summary>
[Exposed]
public enum LightKind
{
    Spot = 0,
    Directional = 1,
    Point = 2,
}

/// <summary>Whether a light casts shadows, and with which edges. The values are stored.</summary>
[Exposed]
public enum LightShadows
{
    None = 0,
    Hard = 1,
    Soft = 2,
}

/// <summary>Which part of a light was baked into light maps. The built-in shaders ignore it: even baked lights shine in real time. Other
/// shaders can only detect whether the sun is <see cref="Mixed"/>, by a keyword. The values are stored.</summary>
public enum LightBaking
{
    Realtime = 0,

    /// <summary>A real-time light whose shadows were also baked, into a shadow mask. The built-in shaders ignore the mask.</summary>
    Mixed = 1,
    Baked = 2,
}

/// <summary>A light source: directional, spot or point.</summary>
[Exposed]
public sealed class Light : Behaviour
{
    /// <summary>The maximum intensity. Higher values make no visible difference, and an infinite one would turn the image black.</summary>
    private const float Brightest = 1e30f;

    private static readonly List<Light> all = [];

    /// <summary>All enabled lights.</summary>
    public static IReadOnlyList<Light> All => all;

    [Exposed, Stored] public LightKind Kind { get; set; } = LightKind.Directional;

    [Exposed, Stored] public Color Color { get; set; } = Color.White;

    [Exposed, Stored] public float Intensity { get; set; } = 1;

    /// <summary>The range of a point or spot light.</summary>
    [Exposed, Stored] public float Range { get; set; } = 10;

    /// <summary>The full angle of a spot light in degrees.</summary>
    [Exposed, Stored] public float SpotAngle { get; set; } = 30;

    /// <summary>The full angle in degrees within which a spot light has its full intensity.</summary>
    [Exposed, Stored] public float InnerSpotAngle { get; set; } = 21.8f;

    /// <summary>
    /// The layers that cast shadows in this light. Objects of all layers are lit. Cameras that draw none of the mask's layers ignore the light.
    /// </summary>
    [Exposed, Stored] public LayerMask CullingMask { get; set; } = LayerMask.All;

    [Exposed, Stored] public LightShadows Shadows { get; set; }

    /// <summary>The darkness of the shadows, from 0 (invisible) to 1.</summary>
    [Exposed, Stored] public float ShadowStrength { get; set; } = 1;

    [Exposed, Stored] public float ShadowNearPlane { get; set; } = 0.2f;

    [Stored] public LightBaking Baking { get; set; }

    /// <summary>The light's channel in shadow masks; -1 for none. Passed to shaders; the built-in ones ignore it.</summary>
    [Stored] public int MaskChannel { get; set; } = -1;

    /// <summary>The colour for shaders: linear, multiplied by the intensity.</summary>
    public Color FinalColor => (Color.ToLinear() * MathF.Min(Intensity, Brightest)).WithAlpha(1);

    /// <summary>
    /// Returns the sun for a camera that draws the given layers: the directional light that the scene settings name, or else the strongest one.
    /// Null without any.
    /// </summary>
    public static Light? FindSun(LayerMask layers)
    {
        Light? strongest = null;
        for (int i = 0; i < all.Count; i++)
        {
            var light = all[i];
            if (light.Kind != LightKind.Directional || light.Intensity <= 0 || (light.CullingMask.Bits & layers.Bits) == 0) continue;
            if (light == RenderSettings.Current.Sun) return light;
            if (!strongest || light.Intensity > strongest.Intensity) strongest = light;
        }

        return strongest;
    }

    protected internal override void OnEnable() => all.Add(this);

    protected internal override void OnDisable() => all.Remove(this);
}
