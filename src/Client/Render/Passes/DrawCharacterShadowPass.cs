using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>Draws a small shadow map of its own around the hero, so that his shadow is sharp wherever he stands.</summary>
internal sealed class DrawCharacterShadowPass : ScriptablePass
{
    private const int Border = 4;

    private static readonly PassTags tags = new(KeywordStrings.CharacterShadowCaster, KeywordStrings.ShadowCaster);
    private static readonly PropertyId mapId = KeywordStrings.CharacterShadowMap;
    private static readonly PropertyId sizeId = KeywordStrings.CharacterShadowMapSize;
    private static readonly PropertyId matrixId = KeywordStrings.WorldToCharacterLight;
    private static readonly PropertyId rowsId = "_CharacterShadowRows";

    private readonly int resolution = Math.Max(2 * Border + 1, RVRenderPipeline.asset!.CharacterShadowReslution);
    private readonly Vector4[] rows = new Vector4[3];
    private RenderTargetHandle shadowMap;

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        bool isOn = CharacterShadowCaster.IsAtWork && ShaderGlobals.IsKeywordEnabled(KeywordStrings.MainLightShadows);
        CoreUtils.SetKeyword(cmd, KeywordStrings.CharacterShadows, isOn);
        if (!isOn) return;
        if (!shadowMap.isActive) CreateMap();

        var caster = CharacterShadowCaster.currentCaster!;
        var (view, projection) = (caster.GetViewMatrice(), caster.GetProjMatrice());
        cmd.SetShadowSampling(shadowMap.Identifier, compare: true);
        cmd.SetGlobalTexture(mapId, shadowMap.Identifier);
        PublishPlace(CoreUtils.GetAdjustedMatrice(projection, view));
        SetRenderTarget(shadowMap.Identifier, LoadAction.DontCare, StoreAction.Store, clearDepth: true, clearColor: false);

        CoreUtils.SetViewProjectionMatrices(cmd, view, projection);
        cmd.EnableScissor(new Rect(Border, Border, resolution - (2 * Border), resolution - (2 * Border)));
        Commit();
        // Only what stands in the box, also where the camera doesn't see it: its shadow may fall into the view.
        context.DrawShadows(status.cullingResults, status.mainLightIndex, new ShadowSplit(default) { ViewProjection = view * projection }, tags);
        cmd.DisableScissor();
    }

    public override void Dispose() => shadowMap.ReleaseRenderTexture();

    /// <summary>Shaders know places as the sun sees them: from there it is one step to the map.</summary>
    private void PublishPlace(in Matrix4x4 toMap)
    {
        cmd.SetGlobalMatrix(matrixId, toMap);
        var fromSun = renderer.Shadows.ToWorld * toMap;
        rows[0] = new Vector4(fromSun.M11, fromSun.M21, fromSun.M31, fromSun.M41);
        rows[1] = new Vector4(fromSun.M12, fromSun.M22, fromSun.M32, fromSun.M42);
        rows[2] = new Vector4(fromSun.M13, fromSun.M23, fromSun.M33, fromSun.M43);
        cmd.SetGlobalVectors(rowsId, rows);
    }

    private void CreateMap()
    {
        var description = new RenderTextureDescription(resolution, resolution, CoreUtils.shadowFormat, 16);
        shadowMap = new RenderTargetHandle(RenderTexture.GetTemporary(description, TextureFilter.Bilinear, KeywordStrings.CharacterShadowMap));
        cmd.SetGlobalVector(sizeId, new Vector4(1f / resolution, 1f / resolution, resolution, resolution));
    }
}
