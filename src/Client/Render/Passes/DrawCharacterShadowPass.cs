using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>Renders the shadows around the hero a second time at a much higher resolution, so that the hero's own shadow is sharp.</summary>
/// <remarks>They use the first tile of the main light's shadow map. Shaders look there first, and so need no second map.</remarks>
internal sealed class DrawCharacterShadowPass : ScriptablePass
{
    private static readonly PassTags tags = new(KeywordStrings.CharacterShadowCaster, KeywordStrings.ShadowCaster);
    private static readonly PropertyId mapId = KeywordStrings.CharacterShadowMap;
    private static readonly PropertyId sizeId = KeywordStrings.CharacterShadowMapSize;
    private static readonly PropertyId matrixId = KeywordStrings.WorldToCharacterLight;

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        if (!CharacterShadowCaster.HasActive || !ShaderGlobals.IsKeywordEnabled(KeywordStrings.MainLightShadows) || renderer.Shadows.Map.OrNull() is not { } map) return;
        var caster = CharacterShadowCaster.currentCaster!;
        var split = caster.Fit(status.cullingResults);
        int edge = map.Height, inside = edge - (2 * CachedShadowMap.Border);
        cmd.SetRenderTarget(map);
        cmd.SetViewport(new Rect(0, 0, edge, edge));
        cmd.EnableScissor(new Rect(0, 0, edge, edge));
        cmd.ClearTarget(depth: true, color: false, default);
        cmd.EnableScissor(new Rect(CachedShadowMap.Border, CachedShadowMap.Border, inside, inside));
        CoreUtils.SetViewProjectionMatrices(cmd, caster.GetViewMatrice(), caster.GetProjMatrice());
        Commit();
        // Draws only shadow casters in the box, also those outside the view: their shadows may fall into it.
        context.DrawShadows(status.cullingResults, status.mainLightIndex, split, tags: tags);
        CameraCommandBufferEvent.ExecuteCommandBuffers(renderer, CommandBufferEventType.MainShadow);
        cmd.DisableScissor();

        renderer.Shadows.Values.SetOwn(split.ViewProjection);
        renderer.Shadows.Values.PublishCascades();
        cmd.SetGlobalTexture(mapId, map);
        cmd.SetGlobalVector(sizeId, new Vector4(1f / map.Height, 1f / map.Height, map.Height, map.Height));
        cmd.SetGlobalMatrix(matrixId, DrawMainLightPass.GetTileMatrix(split, 0, map));
    }
}
