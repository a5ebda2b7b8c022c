namespace Engine.Rendering;

/// <summary>The numbers are stored.</summary>
[Exposed]
public enum LightKind
{
    Spot = 0,
    Directional = 1,
    Point = 2,
}

/// <summary>Whether a light throws shadows, and how their edges are. The numbers are stored.</summary>
[Exposed]
public enum LightShadows
{
    None = 0,
    Hard = 1,
    Soft = 2,
}

/// <summary>How much of a light was baked into light maps. The numbers are stored.</summary>
public enum LightBaking
{
    Realtime = 0,

    /// <summary>Baked light with shadows from a mask.</summary>
    Mixed = 1,
    Baked = 2,
}

/// <summary>Throws light along its object's forward direction, or all around it.</summary>
[Exposed]
public sealed class Light : Behaviour
{
    /// <summary>More makes no difference to be seen, and without end all would be black.</summary>
    private const float Brightest = 1e30f;

    private static readonly List<Light> all = [];

    /// <summary>All lights that are on.</summary>
    public static IReadOnlyList<Light> All => all;

    [Exposed, Stored] public LightKind Kind { get; set; } = LightKind.Directional;

    [Exposed, Stored] public Color Color { get; set; } = Color.White;

    [Exposed, Stored] public float Intensity { get; set; } = 1;

    /// <summary>How far a point or spot light reaches.</summary>
    [Exposed, Stored] public float Range { get; set; } = 10;

    /// <summary>The full angle of a spot light in degrees.</summary>
    [Exposed, Stored] public float SpotAngle { get; set; } = 30;

    /// <summary>The full angle in which a spot light has its whole strength.</summary>
    [Exposed, Stored] public float InnerSpotAngle { get; set; } = 21.8f;

    /// <summary>Which layers it reaches. A camera that sees none of them leaves the light out.</summary>
    [Exposed, Stored] public LayerMask CullingMask { get; set; } = LayerMask.All;

    [Exposed, Stored] public LightShadows Shadows { get; set; }

    /// <summary>0 for shadows that take nothing away, 1 for full ones.</summary>
    [Exposed, Stored] public float ShadowStrength { get; set; } = 1;

    [Exposed, Stored] public float ShadowNearPlane { get; set; } = 0.2f;

    [Stored] public LightBaking Baking { get; set; }

    /// <summary>The light's channel in shadow masks, or -1.</summary>
    [Stored] public int MaskChannel { get; set; } = -1;

    /// <summary>What shaders get: the colour in amounts of light, times the intensity.</summary>
    public Color FinalColor => (Color.ToLinear() * MathF.Min(Intensity, Brightest)).WithAlpha(1);

    /// <summary>The light that counts as the sun for what lies on some layers: the one that the scene names, or else the strongest that shines like one.</summary>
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
