using CustomPipeline;
using Engine.Graphics;
using Engine.Rendering;
using KX.Game;

namespace KX;

/// <summary>Render settings of a scene: fog, shadows, bloom, and the ambient light on characters.</summary>
/// <remarks>Sky, ambient light and light maps are in the <see cref="SceneEnvironment"/> of the same scene.</remarks>
public sealed class GlobalSceneData : Behaviour, ISceneLook
{
    private static readonly PropertyId shadowLightDirection = KeywordStrings.ShadowLightDirection;
    private static readonly PropertyId figureSky = "_CharacterAmbientSky";
    private static readonly PropertyId figureEquator = "_CharacterAmbientEquator";
    private static readonly PropertyId figureGround = "_CharacterAmbientGround";
    private static readonly PropertyId playerPosition = KeywordStrings.MainPlayerPosition;

    private static readonly List<GlobalSceneData> all = [];

    // The fog, height fog and ambient light on characters that were applied last, by any scene. Unchanged values are not applied again.
    private static (RenderSettings? Settings, FogSetting Fog) shownFog;
    private static (float Start, float End, Color Color)? shownHeightFog;
    private static (Color Sky, Color Middle, Color Ground)? shownFigureLight;

    /// <summary>The instance of the active scene; if that has none, the most recently loaded one.</summary>
    public static GlobalSceneData? Instance
    {
        get
        {
            for (int i = all.Count - 1; i >= 0; i--)
                if (all[i].GameObject.Scene == Scenes.Active) return all[i];
            return all.Count > 0 ? all[^1] : null;
        }
    }

    // ---- The sun and its shadows -----------------------------------------------------------------------------

    public Light? shadowLight;
    public bool useShadow = true;
    public float shadowStr = 1;
    public float shadowDistance = 40;

    // ---- Distance fog, linear between a start and an end -----------------------------------------------------

    public bool useGlobalFog;
    public float fogStart;
    public float fogEnd = 100;

    /// <summary>The exponent of the distance fog: below 1 it is already dense nearby, above 1 only far away.</summary>
    public float fogPow = 1;
    public Color fogColor;

    // ---- Height fog in hollows, denser from a start down to an end -------------------------------------------

    public bool useHeightFog;

    /// <summary>The colour of the height fog. Its alpha is the highest density.</summary>
    public Color heightFogColor;
    public float heightStart;
    public float heightEnd = -1;

    /// <summary>The height in the world that <see cref="heightStart"/> and <see cref="heightEnd"/> are relative to, in metres.</summary>
    public float rootHeight;

    /// <summary>Whether the height fog is relative to the player's feet instead of <see cref="rootHeight"/>.</summary>
    public bool fogFollowPlayer;

    // ---- Bloom -----------------------------------------------------------------------------------------------

    public bool useBloom;
    public float bloomIntensity = 1;
    public float bloomThreshold = 0.5f;

    // ---- Ambient light on characters from above, the sides and below. With clear colours they have that of the scene ----

    public Color sky = Color.Black;
    public Color middle = Color.Grey;
    public Color ground = Color.Black;

    // ---- Stored with scenes for other pipelines: the game's own ignores them -----------------------------------

    public float shadowBias = 0.0005f;
    public Vector2 orthoZMinMax = new(-100, 100);
    public bool highQualityBloom;
    public bool useVignette;
    public bool useColorCorrection;
    public Texture? lutTexture;
    public bool useCharactorLight;
    public Color lightColor = Color.White;
    public float lightIntensity = 1;
    public float lightRange = 8;
    public float lightHeight = 2;
    public float lightmapScaler;
    public Texture? lightmap_RGBM;
    public float aoStrength = 1;
    public bool useRainSmooth;
    public Vector2 rainSmooth = Vector2.One;

    // ---- Settings for the pipeline ---------------------------------------------------------------------------

    static GlobalSceneData()
    {
        SceneLook.Find = static () => Instance;
        Quality.Changed += static _ => UpdateShadowEdges();
        UpdateShadowEdges();
    }

    float ISceneLook.ShadowDistance => useShadow ? shadowDistance : 0;

    float ISceneLook.ShadowStrength => shadowStr;

    (float Threshold, float Intensity)? ISceneLook.Bloom => useBloom ? (bloomThreshold, bloomIntensity) : null;

    // ----------------------------------------------------------------------------------------------------------

    /// <summary>Enables or disables the finest filter for the edges of shadows, which takes shaders more time.</summary>
    public static void SetVeryHighQuality(bool enable) => ShaderGlobals.SetKeyword(KeywordStrings.SoftEdge, enable);

    private static void UpdateShadowEdges() => SetVeryHighQuality(Quality.Level == Quality.Levels.Count - 1 && !GraphicsDevice.IsSoftware);

    protected override void OnAdded() => all.Add(this);

    protected override void OnEnable()
    {
        if (Instance == this) Show();
    }

    protected override void OnLateFrame()
    {
        if (Instance != this) return;
        if (shadowLight) ShaderGlobals.SetVector(shadowLightDirection, new Vector4(shadowLight!.Transform.Forward, 0));
        if (lutTexture) (lutTexture!.Anisotropy, lutTexture.Filter) = (1, TextureFilter.Bilinear);
        Show();
    }

    protected override void OnDestroy()
    {
        all.Remove(this);
        if (all.Count > 0) return;
        // The next scene may not set these.
        ShowFigureLight(Color.Clear, Color.Clear, Color.Clear);
        ShowHeightFog(0, -1, Color.Clear);
    }

    // ---- Only changed values are applied: scripts may have set a fog of their own meanwhile -------------------

    private void Show()
    {
        float root = fogFollowPlayer ? ShaderGlobals.GetVector(playerPosition).Y : rootHeight;
        ShowFigureLight(sky, middle, ground);
        ShowHeightFog(root + heightStart, root + heightEnd, useHeightFog ? heightFogColor : Color.Clear);
        if (useGlobalFog) ShowFog();
    }

    private static void ShowFigureLight(Color sky, Color middle, Color ground)
    {
        if (shownFigureLight == (sky, middle, ground)) return;
        shownFigureLight = (sky, middle, ground);
        ShaderGlobals.SetColor(figureSky, sky);
        ShaderGlobals.SetColor(figureEquator, middle);
        ShaderGlobals.SetColor(figureGround, ground);
    }

    private static void ShowHeightFog(float start, float end, Color color)
    {
        if (shownHeightFog == (start, end, color)) return;
        shownHeightFog = (start, end, color);
        HeightFog.Publish(end, start, color);
    }

    private void ShowFog()
    {
        var fog = FogSetting.Between(fogStart, fogEnd, fogPow, fogColor);
        if (shownFog == (RenderSettings.Current, fog)) return;
        shownFog = (RenderSettings.Current, fog);
        WorldLook.SetScene(new LookChange { Fog = fog }, seconds: 0);
    }
}
