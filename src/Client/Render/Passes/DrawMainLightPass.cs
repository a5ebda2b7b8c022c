using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>Finds the main light of a camera, tells the shaders of all lights, and draws the shadows of the main one.</summary>
/// <remarks>The shadow map holds a square for each cascade, side by side; what lies near the camera gets one to itself.</remarks>
internal sealed class DrawMainLightPass : ScriptablePass
{
    private static readonly PropertyId shadowMap = KeywordStrings.MainLightShadowmapTexture;

    private readonly LightConstants constants = new();
    private readonly ShadowSplit[] splits = new ShadowSplit[LightConstants.MostCascades];

    /// <summary>What the squares show that are drawn so far, the finest first.</summary>
    private readonly ShadowSplit[] finer = new ShadowSplit[ShadowValues.Squares];

    private readonly KeptShadows[] shadows = [new(), new(), new()];
    private RenderTexture? texture;

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        var asset = RVRenderPipeline.asset!;
        status.mainLightIndex = renderer.mainLightIndex = FindMainLight(status.cullingResults);
        constants.softShadow = asset.softShadow && PictureQuality.HasSoftShadows;
        constants.SetupMainLight(cmd, status);
        constants.SetupAdditionalLight(cmd, ref status, asset.additionalLightsRenderingMode == LightRenderingMode.PerVertex, LampsPerObject(asset));
        AirValues.Publish(RenderSettings.Current, status.cullingResults, status.mainLightIndex);
        Commit();

        if (HasShadows(asset, status))
        {
            DrawCascades(context, status, asset);
            return;
        }

        CoreUtils.SetKeyword(cmd, KeywordStrings.MainLightShadows, false);
        CoreUtils.SetKeyword(cmd, KeywordStrings.MainLightShadowCascades, false);
        CoreUtils.SetKeyword(cmd, KeywordStrings.SoftShadows, false);
    }

    public override void Dispose()
    {
        EngineObject.DestroyNow(texture);
        texture = null;
        foreach (var kept in shadows) kept.Free();
    }

    private static int LampsPerObject(RVRenderPipelineAsset asset) =>
        asset.additionalLightsRenderingMode == LightRenderingMode.Disabled ? 0 : Math.Min(asset.additionalLightsPerObjectLimit, 4);

    /// <summary>The scene's sun, or the strongest light that shines like one; -1 without either.</summary>
    private static int FindMainLight(CullingResults seen)
    {
        int strongest = -1;
        for (int i = 0; i < seen.VisibleLights.Count; i++)
        {
            var light = seen.VisibleLights[i];
            if (light.Kind != LightKind.Directional) continue;
            if (light.Light == RenderSettings.Current.Sun) return i;
            if (strongest < 0 || light.Light.Intensity > seen.VisibleLights[strongest].Light.Intensity) strongest = i;
        }

        return strongest;
    }

    private static bool HasShadows(RVRenderPipelineAsset asset, in ContextStatus status) =>
        asset.mainLightShadowEnable && status.enableShadowMap && status.mainLightIndex >= 0 && status.cullingParameters.ShadowDistance > 0
        && status.cullingResults.VisibleLights[status.mainLightIndex].Light.Shadows != LightShadows.None;

    // ---- Shadows ---------------------------------------------------------------------------------------------

    private void DrawCascades(RenderContext context, in ContextStatus status, RVRenderPipelineAsset asset)
    {
        // The hero has the first square to himself. That covers what the nearest cascade would.
        bool heroHasOne = CharacterShadowCaster.IsAtWork;
        int count = PictureQuality.Cascades(heroHasOne ? Math.Min(asset.cascadesCount, ShadowValues.Squares) - 1 : asset.cascadesCount);
        int edge = Math.Max(2 * KeptShadows.Border + 1, asset.MainLightShadowReslution / Math.Clamp(asset.cascadesCount, 1, LightConstants.MostCascades));
        if (heroHasOne) edge = Math.Max(edge, asset.CharacterShadowReslution);
        float distance = status.cullingParameters.ShadowDistance;
        var light = status.cullingResults.VisibleLights[status.mainLightIndex];
        var ratios = SplitRatios(heroHasOne ? MathF.Sqrt(asset.MainLightShadowDistance) : asset.MainLightShadowDistance, count);

        var map = renderer.ShadowMap = Map(edge);
        constants.shadowmapSize = new Vector4(1f / map.Width, 1f / map.Height, map.Width, map.Height);
        renderer.Shadows.Clear();
        Array.Clear(constants.worldToShadow);
        int drawn = 0;
        if (heroHasOne)
        {
            finer[drawn++] = CharacterShadowCaster.currentCaster!.Split;
            shadows[0].Spoil();
        }

        for (int i = 0; i < count; i++)
        {
            int square = ShadowValues.SquareOf(i, count);
            if (!shadows[square].Place(status.cullingResults, status.mainLightIndex, i, count, ratios, edge, light.Light.ShadowNearPlane, out var view, out var projection, out splits[i])) continue;
            BeginCascade(edge, view, projection);
            shadows[square].Draw(context, status.cullingResults, status.mainLightIndex, map, square, finer.AsSpan(0, drawn));
            finer[drawn++] = splits[i];
            if (CameraCommandBufferEvent.ExecuteCommandBuffers(renderer, CommandBufferEventType.MainShadow)) shadows[square].Spoil();
            cmd.DisableScissor();
            constants.worldToShadow[i] = ToSquare(CoreUtils.GetAdjustedMatrice(projection, view), square);
            renderer.Shadows.Set(square, splits[i].ViewProjection);
        }

        renderer.Shadows.Publish(constants.shadowParam.X, distance, edge);
        constants.SetupShadow(cmd, splits, renderer.camera, distance);
        cmd.SetGlobalTexture(shadowMap, map);
    }

    private void BeginCascade(int edge, in Matrix4x4 view, in Matrix4x4 projection)
    {
        var asset = RVRenderPipeline.asset!;
        float texel = 2 / projection.M11 / edge;
        cmd.SetGlobalVector(KeywordIds.ShadowBiasId, new Vector4(texel * asset.shadowDepthBias * -2.5f, texel * asset.shadowNormalBias * -2.5f, 0, 0));
        cmd.SetGlobalVector(KeywordIds.LightDirectionId, constants.lightDirection);
        CoreUtils.SetViewProjectionMatrices(cmd, view, projection);
        Commit();
    }

    /// <summary>Takes what leads to the whole map, 0 to 1, to one square of it.</summary>
    internal static Matrix4x4 ToSquare(in Matrix4x4 matrix, int square) =>
        matrix * Matrix4x4.CreateScale(1f / ShadowValues.Squares, 1, 1) * Matrix4x4.CreateTranslation((float)square / ShadowValues.Squares, 0, 0);

    /// <summary>The first cascade ends where the settings say; the others grow evenly from there.</summary>
    private static Vector3 SplitRatios(float first, int count) => count switch
    {
        1 => Vector3.One,
        2 => new Vector3(first, 1, 1),
        _ => new Vector3(first, MathF.Sqrt(first), 1),
    };

    private RenderTexture Map(int edge)
    {
        if (texture && texture!.Height == edge) return texture;
        EngineObject.DestroyNow(texture);
        var description = new RenderTextureDescription(edge * ShadowValues.Squares, edge, CoreUtils.shadowFormat, RVRenderPipeline.asset!.shadowmapBufferBits);
        return texture = new RenderTexture(description) { Name = KeywordStrings.MainLightShadowmapTexture };
    }
}
