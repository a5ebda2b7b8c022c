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

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        var asset = RVRenderPipeline.asset!;
        status.mainLightIndex = renderer.mainLightIndex = status.cullingResults.Sun;
        constants.softShadow = asset.softShadow && Quality.Current.SoftShadows;
        constants.SetupMainLight(cmd, status);
        constants.SetupAdditionalLight(cmd, ref status, asset.additionalLightsRenderingMode == LightRenderingMode.PerVertex, LampsPerObject(asset));
        AirValues.Publish(RenderSettings.Current, status.cullingResults, status.mainLightIndex);
        Commit();

        int cascades = CountCascades(asset, status);
        if (cascades > 0 || (CharacterShadowCaster.IsAtWork && MayHaveShadows(asset, status)))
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

    /// <summary>None where the world throws no shadows. The hero has his own all the same.</summary>
    private static int CountCascades(RVRenderPipelineAsset asset, in ContextStatus status)
    {
        if (!MayHaveShadows(asset, status) || status.cullingParameters.ShadowDistance <= 0) return 0;
        if (status.cullingResults.VisibleLights[status.mainLightIndex].Light.Shadows == LightShadows.None) return 0;
        // His has the first square to itself. That covers what the nearest cascade would.
        int most = CharacterShadowCaster.IsAtWork ? ShadowValues.Squares - 1 : ShadowValues.Squares;
        return Math.Clamp(asset.cascadesCount, 1, Math.Min(most, Quality.Current.ShadowCascades));
    }

    private void DrawCascades(RenderContext context, in ContextStatus status, RVRenderPipelineAsset asset, int count)
    {
        bool heroHasOne = CharacterShadowCaster.IsAtWork;
        int edge = Math.Max(2 * KeptShadows.Border + 1, asset.MainLightShadowReslution / Math.Clamp(asset.cascadesCount, 1, LightConstants.MostCascades));
        if (heroHasOne) edge = Math.Max(edge, asset.CharacterShadowReslution);
        float distance = count > 0 ? status.cullingParameters.ShadowDistance : renderer.camera.Far;
        var ratios = SplitRatios(heroHasOne ? MathF.Sqrt(asset.MainLightShadowDistance) : asset.MainLightShadowDistance, count);

        var shadows = renderer.Shadows;
        shadows.Bias = new Vector2(asset.shadowDepthBias, asset.shadowNormalBias) * -2.5f;
        shadows.Begin(edge, CoreUtils.shadowFormat, asset.shadowmapBufferBits);
        if (heroHasOne) shadows.Lend(CharacterShadowCaster.currentCaster!.Split);
        Array.Clear(constants.worldToShadow);
        for (int i = 0; i < count; i++)
        {
            if (!shadows.Draw(context, status.cullingResults, i, count, ratios, out splits[i])) continue;
            if (CameraCommandBufferEvent.ExecuteCommandBuffers(renderer, CommandBufferEventType.MainShadow)) shadows.Spoil(i, count);
            constants.worldToShadow[i] = ToSquare(CoreUtils.GetAdjustedMatrice(splits[i].ViewProjection, Matrix4x4.Identity), ShadowValues.SquareOf(i, count));
        }

        cmd.DisableScissor();
        shadows.Values.Publish(constants.shadowParam.X, distance, edge);
        constants.shadowmapSize = new Vector4(1f / shadows.Map!.Width, 1f / edge, shadows.Map.Width, edge);
        constants.SetupShadow(cmd, splits, renderer.camera, distance);
        cmd.SetGlobalTexture(shadowMap, shadows.Map);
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
}
