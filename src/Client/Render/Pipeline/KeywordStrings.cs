/*
 * Holds only text constants: shader properties, pass tags, layers and keywords. The value, not the
 * constant's name, is what has to match on the other side, and several values differ from their
 * constant in more than case or underscores. KeywordIds turns a few of them into property ids, and
 * UberPass switches keywords of its material with others. C# copies constants into the code that
 * uses them, so an assembly compiled against an old value keeps it until it is rebuilt.
 */
namespace CustomPipeline;

/// <summary>The names that the pipeline shares with shaders, materials and scenes.</summary>
public static class KeywordStrings
{
    // ---- Values and textures ---------------------------------------------------------------------------------

    public const string RVRenderer = "RVRenderer";
    /// <summary>
    /// While no global texture has this name, UberPass skips its effects and only converts the
    /// image to display colours.
    /// </summary>
    public const string InternalLut = "_InternalLut";
    /// <summary>
    /// One leading underscore: this is a different property from "__ColorTarget0" in
    /// KeywordIds.ColorTargets.
    /// </summary>
    public const string ColorTarget0 = "_ColorTarget0";
    public const string ColorTarget1 = "_ColorTarget1";
    public const string ColorTarget2 = "_ColorTarget2";
    public const string BackupTarget = "_BackupTarget";
    public const string DepthTarget = "_DepthTarget";
    public const string CameraOpaqueTexture = "_CameraOpaqueTexture";
    public const string CameraDepthTexture = "_CameraDepthTexture";
    public const string CharacterShadowMap = "_CharacterShadowMap";
    public const string CharacterShadowMapSize = "_CharacterShadowMapSize";
    public const string WorldToCharacterLight = "_WorldToCharacterLight";
    public const string MainLightShadowmapTexture = "_MainLightShadowmapTexture";
    public const string BlitTex = "_BlitTex";
    public const string ShadowBias = "_ShadowBias";
    public const string LightDirection = "_LightDirection";
    /// <summary>
    /// The value is shortened to "Dir", and is separate from "_LightDirection" above.
    /// </summary>
    public const string ShadowLightDirection = "_ShadowLightDir";
    public const string HeightFogParams = "_GlobalHeightFogParams";
    public const string HeightFogColor = "_GlobalHeightFogColor";

    /// <summary>The shader global with the hero's position.</summary>
    public const string MainPlayerPosition = "_MainPlayerPosition";
    public const string MoveAtten = "_MoveAtten";

    // ---- Tags of passes --------------------------------------------------------------------------------------

    public const string ShadowCaster = "ShadowCaster";
    public const string CharacterShadowCaster = "CharacterShadowCaster";
    public const string UniversalForward = "UniversalForward";
    public const string SRPDefaultUnlit = "SRPDefaultUnlit";
    public const string ToonOutline = "ToonOutline";
    public const string ZPrepass = "ZPrepass";
    public const string DistortionMask = "DistortionMask";
    public const string DiyCloud = "DiyCloud";
    public const string Always = "Always";

    // ---- Layers ----------------------------------------------------------------------------------------------

    public const string UI = "UI";
    public const string Ground = "Ground";
    public const string HUD = "UIToplogo";
    public const string Particle = "Particle";

    // ---- Keywords --------------------------------------------------------------------------------------------

    public const string TONEMAP_ACES = "_TONEMAP_ACES";
    public const string TONEMAP_NEUTRAL = "_TONEMAP_NEUTRAL";
    public const string MainLightShadows = "_MAIN_LIGHT_SHADOWS";
    public const string AimedLamps = "AIMED_LAMPS";
    public const string MainLightShadowCascades = "_MAIN_LIGHT_SHADOWS_CASCADE";
    public const string SoftShadows = "_SHADOWS_SOFT";
    public const string AdditionalLightsVertex = "_ADDITIONAL_LIGHTS_VERTEX";
    /// <summary>
    /// The value has no "PIXEL" suffix and is the beginning of the vertex keyword, so a text search
    /// for it finds both.
    /// </summary>
    public const string AdditionalLightsPixel = "_ADDITIONAL_LIGHTS";
    public const string LinearFog = "FOG_LINEAR";
    public const string DenseFog = "FOG_DENSE";
    public const string MixedLightingShadowmask = "_MIXED_LIGHTING_SHADOWMASK";
    public const string ShadowMask = "SHADOWS_SHADOWMASK";
    /// <summary>
    /// UberPass sets this for each combined image, off as well as on, because the cached material
    /// would otherwise keep the state of the previous camera.
    /// </summary>
    public const string BLOOM_ENABLE = "BLOOM_ENABLE";
    public const string BLOOM_SCREEN = "BLOOM_SCREEN";
    public const string SUNSHAFT_ENABLE = "SUNSHAFT_ENABLE";
    public const string DepthNoMsaa = "_DEPTH_NO_MSAA";
    public const string DepthMsaa2 = "_DEPTH_MSAA_2";
    public const string DepthMsaa4 = "_DEPTH_MSAA_4";
    /// <summary>
    /// Follows RVRenderPipeline.UsesFxaa, which also decides whether the smoothing pass is
    /// scheduled. In software rendering, a quality level with AntiAliasing 4 turns it on even if
    /// FXAA isn't configured; 1 doesn't.
    /// </summary>
    public const string FXAA = "FXAA";
    public const string SoftEdge = "SOFT_EDGE";
    public const string BehindWalls = "BEHIND_WALLS";
    public const string DISTORTION_ENABLE = "DISTORTION_ENABLE";
}
