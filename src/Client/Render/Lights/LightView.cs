using CustomPipeline;
using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>The ambient light, height fog and level-of-detail (LOD) settings of a scene. Scripts change them; most become shader globals.</summary>
[Exposed]
public class LightView : Behaviour
{
    private static readonly PropertyId ambientScaleId = "_GlobalAmbientScale";
    private static readonly PropertyId skyColorId = "_GlobalCharacterSkyColor";
    private static readonly PropertyId equatorColorId = "_GlobalCharacterEquatorColor";
    private static readonly PropertyId groundColorId = "_GlobalCharacterGroundColor";

    private static readonly SceneShaderGlobals<LightView> scenes = new(new LightView { fogFactor = 1, fogFactor2 = 1 }, static scene => scene.Publish());

    // ---- Colours ---------------------------------------------------------------------------------------------

    [Exposed] public Color ambientColorAdd = Color.White;
    [Exposed] public Color characterSkyColor = Color.White;
    [Exposed] public Color characterEquatorColor = Color.White;
    [Exposed] public Color characterGroundColor = Color.White;
    [Exposed] public float aoIntensity;

    // ---- Fog -------------------------------------------------------------------------------------------------

    [Exposed] public Color heightFogColor = Color.Clear;
    [Exposed] public float heightFogMax;
    [Exposed] public float heightFogMin;
    [Exposed] public float characterHeight;
    [Exposed] public float darkworldScale = 1;
    [Exposed] public float fogFactor = 30;
    [Exposed] public float fogFactor2 = 0.2f;

    // ---- Reflections -----------------------------------------------------------------------------------------

    [Exposed] public float reflectionScale = 1;
    [Exposed] public float scenePBRReflectionScale = 0.5f;
    [Exposed] public float specularScale = 1;
    [Exposed] public float shadowAmbientScale = 1;

    // ---- Level of detail: only stored, for scripts -----------------------------------------------------------

    [Exposed] public float lodLevelOne;
    [Exposed] public float lodLevelTwo;
    [Exposed] public float lodLevelThree;
    [Runtime] public Vector4 heightFogParam;
    [Exposed] public float[] CurrentLodLevel = [];

    /// <summary>Set to true to apply changed values in the next frame.</summary>
    [Exposed] public bool update;

    private bool isStarted;
    private Color tempAmbientColorAdd, tempCharacterSkyColor, tempCharacterEquatorColor, tempCharacterGroundColor, tempHeightFogColor;

    /// <summary>Applies the values to the shader globals, unless a scene that was added later has set them.</summary>
    /// <param name="colorFlag">Whether to keep the current colours. False first restores those that the scene started with.</param>
    [Exposed]
    public void UpdateLightView(bool colorFlag)
    {
        if (!colorFlag && isStarted)
        {
            (ambientColorAdd, heightFogColor) = (tempAmbientColorAdd, tempHeightFogColor);
            (characterSkyColor, characterEquatorColor, characterGroundColor) = (tempCharacterSkyColor, tempCharacterEquatorColor, tempCharacterGroundColor);
        }

        Apply();
    }

    /// <summary>
    /// Sets the LOD thresholds of all objects below this one: for each level, the object's minimum height as a fraction of the image height. Null
    /// changes nothing.
    /// </summary>
    public void InitLOD(float[]? lodLevel)
    {
        if (lodLevel is not { Length: > 0 }) return;
        var groups = new List<DetailGroup>();
        GetComponentsInChildren(groups, includeInactive: true);
        foreach (var group in groups)
            for (int i = 0; i < Math.Min(lodLevel.Length, group.Levels.Length); i++)
                (group.Levels[i].ScreenHeight, group.Levels[i].FadeWidth) = (lodLevel[i], lodLevel[i]);
    }

    protected override void OnFirstFrame()
    {
        (tempAmbientColorAdd, tempHeightFogColor) = (ambientColorAdd, heightFogColor);
        (tempCharacterSkyColor, tempCharacterEquatorColor, tempCharacterGroundColor) = (characterSkyColor, characterEquatorColor, characterGroundColor);
        isStarted = true;
        scenes.Add(this);
    }

    protected override void OnEnable()
    {
        if (isStarted) scenes.Add(this);
    }

    protected override void OnDisable() => scenes.Remove(this);

    protected override void OnFrame()
    {
        if (!update) return;
        update = false;
        Apply();
    }

    private void Apply()
    {
        if (scenes.Last == this) Publish();
    }

    private void Publish()
    {
        ShaderGlobals.SetColor(ambientScaleId, ambientColorAdd);
        ShaderGlobals.SetColor(skyColorId, characterSkyColor);
        ShaderGlobals.SetColor(equatorColorId, characterEquatorColor);
        ShaderGlobals.SetColor(groundColorId, characterGroundColor);
        heightFogParam = HeightFog.Publish(heightFogMin, heightFogMax, heightFogColor);
        heightFogMin = heightFogParam.X;
        ShaderGlobals.SetFloat("_DarkWorldScale", darkworldScale);
        ShaderGlobals.SetFloat("_FogFactor", fogFactor);
        ShaderGlobals.SetFloat("_FogFactor2", fogFactor2);
        ShaderGlobals.SetFloat("_GlobalReflectionScale", reflectionScale);
        ShaderGlobals.SetFloat("_GlobalScenePBRReflectionScale", scenePBRReflectionScale);
        ShaderGlobals.SetFloat("_GlobalSpecularScale", specularScale);
        ShaderGlobals.SetFloat("_GlobalAOIntensity", aoIntensity);
        ShaderGlobals.SetFloat("_GlobalCharacterHeight", characterHeight);
    }
}
