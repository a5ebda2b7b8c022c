using CustomPipeline;
using Engine.Graphics;
using Engine.Rendering;

namespace KX;

/// <summary>How a scene is seen: its fog, its shadows, its glow, and the light from all around that falls on figures.</summary>
/// <remarks>The pipeline reads it. Sky, ambient light and light maps stand beside it, in the <see cref="SceneEnvironment"/>.</remarks>
public sealed class GlobalSceneData : Behaviour
{
    private static readonly PropertyId shadowLightDirection = KeywordStrings.ShadowLightDirection;
    private static readonly PropertyId figureSky = "_CharacterAmbientSky";
    private static readonly PropertyId figureEquator = "_CharacterAmbientEquator";
    private static readonly PropertyId figureGround = "_CharacterAmbientGround";
    private static readonly PropertyId playerPosition = KeywordStrings.MainPlayerPosition;

    /// <summary>That of the scene that came last.</summary>
    public static GlobalSceneData? Instance { get; private set; }

    // ---- The sun and its shadows -----------------------------------------------------------------------------

    public Light? shadowLight;
    public bool useShadow = true;
    public float shadowStr = 1;
    public float shadowBias = 0.0005f;
    public float shadowDistance = 40;
    public Vector2 orthoZMinMax = new(-100, 100);

    // ---- Fog that grows from a start to an end ---------------------------------------------------------------

    public bool useGlobalFog;
    public float fogStart;
    public float fogEnd = 100;

    /// <summary>Below 1 it is thick from near on, above 1 it keeps to the distance.</summary>
    public float fogPow = 1;
    public Color fogColor;

    // ---- Fog that lies in the hollows, thicker from a start down to an end -----------------------------------

    public bool useHeightFog;

    /// <summary>Its alpha is how thick it gets.</summary>
    public Color heightFogColor;
    public float heightStart;
    public float heightEnd = -1;

    /// <summary>The height from which the two count.</summary>
    public float rootHeight;

    /// <summary>They count from the player's feet instead.</summary>
    public bool fogFollowPlayer;

    // ---- Glow and colours ------------------------------------------------------------------------------------

    public bool useBloom;
    public float bloomIntensity = 1;
    public float bloomThreshold = 0.5f;
    public bool highQualityBloom;
    public bool useVignette;
    public bool useColorCorrection;
    public Texture? lutTexture;

    // ---- Light on figures ------------------------------------------------------------------------------------

    /// <summary>From above, from the side and from below. Clear colours leave figures in the light of the scene.</summary>
    public Color sky = Color.Black;
    public Color middle = Color.Grey;
    public Color ground = Color.Black;

    public bool useCharactorLight;
    public Color lightColor = Color.White;
    public float lightIntensity = 1;
    public float lightRange = 8;
    public float lightHeight = 2;

    // ---- Surfaces --------------------------------------------------------------------------------------------

    public float lightmapScaler;
    public Texture? lightmap_RGBM;
    public float aoStrength = 1;
    public bool useRainSmooth;
    public Vector2 rainSmooth = Vector2.One;

    // ----------------------------------------------------------------------------------------------------------

    private (RenderSettings? Settings, float Start, float End, float Power, Color Color) shownFog;
    private (float Start, float End, Color Color)? shownHeightFog;
    private (Color Sky, Color Middle, Color Ground)? shownFigureLight;

    /// <summary>Tells the shaders whether they may take the time for soft edges.</summary>
    public static void SetVeryHighQuality(bool enable) => ShaderGlobals.SetKeyword(KeywordStrings.SoftEdge, enable);

    protected override void OnAdded() => Instance = this;

    protected override void OnEnable() => Show();

    protected override void OnLateFrame()
    {
        if (shadowLight) ShaderGlobals.SetVector(shadowLightDirection, new Vector4(shadowLight!.Transform.Forward, 0));
        if (lutTexture) (lutTexture!.Anisotropy, lutTexture.Filter) = (1, TextureFilter.Bilinear);
        if (Instance == this) Show();
    }

    protected override void OnDestroy()
    {
        if (!ReferenceEquals(Instance, this)) return;
        Instance = null;
        // The next scene may say nothing of these.
        foreach (var light in (ReadOnlySpan<PropertyId>)[figureSky, figureEquator, figureGround]) ShaderGlobals.SetColor(light, Color.Clear);
        HeightFog.Publish(-1, 0, Color.Clear);
    }

    // ---- What has changed, and only that: scripts may have brought a fog of their own meanwhile ---------------

    private void Show()
    {
        ShowFigureLight();
        ShowHeightFog();
        if (useGlobalFog) ShowFog();
    }

    private void ShowFigureLight()
    {
        var light = (sky, middle, ground);
        if (shownFigureLight == light) return;
        shownFigureLight = light;
        ShaderGlobals.SetColor(figureSky, sky);
        ShaderGlobals.SetColor(figureEquator, middle);
        ShaderGlobals.SetColor(figureGround, ground);
    }

    private void ShowFog()
    {
        var settings = RenderSettings.Current;
        var fog = (settings, fogStart, fogEnd, fogPow, fogColor);
        if (shownFog == fog) return;
        shownFog = fog;
        (settings.Fog, settings.FogMode, settings.FogColor) = (true, FogMode.Linear, fogColor);
        (settings.FogStart, settings.FogEnd, settings.FogPower) = (fogStart, fogEnd, fogPow);
    }

    private void ShowHeightFog()
    {
        float root = fogFollowPlayer ? ShaderGlobals.GetVector(playerPosition).Y : rootHeight;
        var fog = (Start: root + heightStart, End: root + heightEnd, Color: useHeightFog ? heightFogColor : Color.Clear);
        if (shownHeightFog == fog) return;
        shownHeightFog = fog;
        HeightFog.Publish(fog.End, fog.Start, fog.Color);
    }
}
