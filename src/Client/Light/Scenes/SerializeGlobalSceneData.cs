/*
 * Holds scene render settings as plain public fields without checks; names shared with
 * GlobalSceneData have the same types, but several initial values differ, so a new instance
 * doesn't describe a newly added component.
 */
using Engine.Graphics;

namespace KX;

/// <summary>The settings of a <see cref="GlobalSceneData"/>, as tools store them with baked light. The game doesn't read them.</summary>
[Record]
public sealed class SerializeGlobalSceneData
{
    // ---- Light -----------------------------------------------------------------------------------------------

    public bool useCharactorLight;
    public Color lightColor;
    public float lightRange = 8;
    public float lightIntensity = 1;
    public float lightHeight = 2;
    /// <summary>
    /// Without an initializer, this and middle start as the type's default value, whereas the
    /// component starts with black and grey.
    /// </summary>
    public Color sky;
    public Color middle;
    public Color ground = Color.Black;
    public float lightmapScaler;
    public Texture? lightmap_RGBM;
    public float aoStrength;
    public float metallicSpecularTerm = 1;

    // ---- Shadows ---------------------------------------------------------------------------------------------

    public bool useShadow = true;
    /// <summary>
    /// Starts at 0, against 1 in the component, so a new instance has useShadow on but no strength.
    /// </summary>
    public float shadowStr;
    public float shadowBias;
    public float shadowSoftness = 0.5f;
    public float shadowDistance = 40;

    // ---- Fog -------------------------------------------------------------------------------------------------

    public bool useGlobalFog;
    public Color fogColor;
    public float fogStart;
    public float fogEnd = 100;
    public float fogPow = 1;
    public bool useHeightFog;
    public Color heightFogColor;
    public bool fogFollowPlayer;
    public float rootHeight;
    /// <summary>
    /// An offset, as is heightEnd: GlobalSceneData adds both to its root height, so root 10 with 0
    /// and -1 gives fog from 10 down to 9.
    /// </summary>
    public float heightStart;
    public float heightEnd = -1;

    // ---- Bloom, colours, rain --------------------------------------------------------------------------------

    public bool useBloom;
    public float bloomIntensity = 1;
    public float bloomThreshold = 0.5f;
    public bool highQualityBloom;
    public bool useVignette;
    public bool useColorCorrection;
    public Texture? lutTexture;
    /// <summary>
    /// GlobalSceneData has no field for this, nor for blendAtten, shadowSoftness or
    /// metallicSpecularTerm, so their values can't come from it.
    /// </summary>
    public Vector2 blendCenter = new(0.5f, 0.5f);
    public float blendAtten = 0.05f;
    public bool useRainSmooth;
    public Vector2 rainSmooth = Vector2.One;
}
