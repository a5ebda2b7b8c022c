using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>Finds the main light of a camera, sets the shader globals for lights, and renders the shadow map of the main one.</summary>
/// <remarks>
/// The shadow map has up to four square tiles side by side: for the hero, for one or two cascades near the camera, and for distant shadows.
/// </remarks>
internal sealed class DrawMainLightPass : ScriptablePass
{
    private static readonly PropertyId shadowMap = KeywordStrings.MainLightShadowmapTexture;

    private readonly LightConstants constants = new();
    private readonly ShadowSplit[] splits = new ShadowSplit[LightConstants.MaxCascades];

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        var asset = RVRenderPipeline.asset!;
        status.mainLightIndex = renderer.mainLightIndex = status.cullingResults.Sun;
        constants.softShadow = asset.softShadow;
        constants.SetupMainLight(cmd, status);
        constants.SetupAdditionalLight(cmd, ref status, asset.additionalLightsRenderingMode == LightRenderingMode.PerVertex, LampsPerObject(asset));
        SkyFogGlobals.Publish(RenderSettings.Current, status.cullingResults, status.mainLightIndex);
        Commit();

        int cascades = CountCascades(asset, status);
        if (cascades > 0 || (CharacterShadowCaster.HasActive && MayHaveShadows(asset, status)))
        {
            DrawCascades(context, status, asset, cascades);
            return;
        }

        CoreUtils.SetKeyword(cmd, KeywordStrings.MainLightShadows, false);
        CoreUtils.SetKeyword(cmd, KeywordStrings.MainLightShadowCascades, false);
        CoreUtils.SetKeyword(cmd, KeywordStrings.SoftShadows, false);
    }

    public override void Dispose() => renderer.Shadows.Free();

    private static int LampsPerObject(RVRenderPipelineAsset asset) =>
        asset.additionalLightsRenderingMode == LightRenderingMode.Disabled ? 0 : Math.Min(asset.additionalLightsPerObjectLimit, Math.Min(Quality.Current.PixelLights, 4));

    // ---- Shadows ---------------------------------------------------------------------------------------------

    private static bool MayHaveShadows(RVRenderPipelineAsset asset, in ContextStatus status) =>
        asset.mainLightShadowEnable && status.enableShadowMap && status.mainLightIndex >= 0;

    /// <summary>Returns the number of shadow cascades near the camera. The tiles for the hero and for distant shadows don't count.</summary>
    private static int CountCascades(RVRenderPipelineAsset asset, in ContextStatus status)
    {
        if (!MayHaveShadows(asset, status) || status.cullingParameters.ShadowDistance <= 0) return 0;
        if (status.cullingResults.VisibleLights[status.mainLightIndex].Light.Shadows == LightShadows.None) return 0;
        int others = (CharacterShadowCaster.HasActive ? 1 : 0) + (HasDistantTile(asset, status) ? 1 : 0);
        return Math.Clamp(asset.cascadesCount - others, 1, Quality.Current.ShadowCascades);
    }

    /// <summary>Whether the last tile of the shadow map holds distant shadows: those of large static objects, beyond the other cascades.</summary>
    private static bool HasDistantTile(RVRenderPipelineAsset asset, in ContextStatus status) =>
        asset.cascadesCount > 1 && status.cullingParameters.DistantShadowDistance > status.cullingParameters.ShadowDistance;

    private void DrawCascades(RenderContext context, in ContextStatus status, RVRenderPipelineAsset asset, int count)
    {
        bool hasHeroTile = CharacterShadowCaster.HasActive, hasDistantTile = count > 0 && HasDistantTile(asset, status);
        int edge = Math.Max((2 * CachedShadowMap.Border) + 1, asset.MainLightShadowReslution / Math.Clamp(asset.cascadesCount, 1, LightConstants.MaxCascades));
        if (hasHeroTile) edge = Math.Max(edge, asset.CharacterShadowReslution);
        var seen = status.cullingResults;
        var ratios = SplitRatios(hasHeroTile ? MathF.Sqrt(asset.MainLightShadowDistance) : asset.MainLightShadowDistance, count);

        var shadows = renderer.Shadows;
        shadows.Bias = new Vector2(asset.shadowDepthBias, asset.shadowNormalBias) * -2.5f;
        shadows.Begin(edge, (hasHeroTile ? 1 : 0) + count + (hasDistantTile ? 1 : 0), CoreUtils.shadowFormat, asset.shadowmapBufferBits);
        if (hasHeroTile) shadows.ReserveFirstTile(CharacterShadowCaster.currentCaster!.Fit(seen));
        Array.Clear(constants.worldToShadow);
        for (int i = 0; i < count; i++)
        {
            if (!shadows.Draw(context, seen, i, count, ratios, out splits[i])) continue;
            if (CameraCommandBufferEvent.ExecuteCommandBuffers(renderer, CommandBufferEventType.MainShadow)) shadows.Invalidate(i);
            constants.worldToShadow[i] = GetTileMatrix(splits[i], shadows.TileOf(i), shadows.Map!);
        }

        if (hasDistantTile)
        {
            splits[count] = shadows.DrawDistant(context, seen, count);
            constants.worldToShadow[count] = GetTileMatrix(splits[count], shadows.TileOf(count), shadows.Map!);
        }

        cmd.DisableScissor();
        float distance = hasDistantTile ? status.cullingParameters.DistantShadowDistance : count > 0 ? status.cullingParameters.ShadowDistance : renderer.camera.Far;
        shadows.Values.Publish(constants.shadowParam.X, distance, shadows.Map!, constants.softShadow ? Quality.Current.ShadowSamples : 1);
        constants.shadowmapSize = new Vector4(1f / shadows.Map!.Width, 1f / edge, shadows.Map.Width, edge);
        constants.SetupShadow(cmd, splits, renderer.camera, distance);
        cmd.SetGlobalTexture(shadowMap, shadows.Map);
    }

    /// <summary>Returns the matrix from world space to the tile with an index, in texture coordinates of the whole shadow map (0 to 1).</summary>
    internal static Matrix4x4 GetTileMatrix(in ShadowSplit split, int tile, RenderTexture map)
    {
        float width = (float)map.Height / map.Width;
        return CoreUtils.GetAdjustedMatrice(split.ViewProjection, Matrix4x4.Identity) * Matrix4x4.CreateScale(width, 1, 1) * Matrix4x4.CreateTranslation(tile * width, 0, 0);
    }

    /// <summary>
    /// Returns the ends of the cascades, as fractions of the shadow distance. Each is larger than the previous one by the same factor.
    /// </summary>
    private static Vector3 SplitRatios(float first, int count) => count switch
    {
        1 => Vector3.One,
        2 => new Vector3(first, 1, 1),
        _ => new Vector3(first, MathF.Sqrt(first), 1),
    };
}
