using Engine.Graphics;
using Engine.Rendering;
using KX.Game;

namespace CustomPipeline;

/// <summary>Renders the bloom of bright areas, by scaling the image down in several steps and adding these up again.</summary>
internal sealed class DrawBloomPass : ScriptablePass
{
    private const int Levels = 5;
    private const int UpsamplePass = 5;

    /// <summary>The maximum brightness of a pixel for the bloom, where 1 is white.</summary>
    private const float Clamp = 65472;

    private static readonly PropertyId tintId = "_Tint";
    private static readonly PropertyId paramsId = "_Params";
    private static readonly PropertyId weightsId = "_Weights";

    private readonly RenderTargetHandle[] pyramid = [.. Enumerable.Range(0, Levels).Select(static level => new RenderTargetHandle($"bloomPyramid_{level}"))];

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        status.bloomRTId = RenderTarget.None;
        if (!status.isLastWorldCamera || status.effectSetting is not { } profile || !Quality.Current.HasBloom) return;
        if (SceneLook.Bloom(profile) is not { } bloom || CoreUtils.bloomMat is not { } material) return;

        var cameraBloom = renderer.CameraBloom;
        SetValues(profile, cameraBloom, bloom);
        int deepest = AllocateLevels(renderer.ImageDescription, profile.bloomScale, cameraBloom);
        cmd.Blit(renderer.colorTarget.Identifier, pyramid[0].Identifier, material);
        // In software rendering the processor cores wait for each other at each level, which takes longer than its few pixels: leave out every second one.
        int step = GraphicsDevice.IsSoftware && deepest % 2 == 0 ? 2 : 1;
        for (int i = step; i <= deepest; i += step) cmd.Blit(pyramid[i - step].Identifier, pyramid[i].Identifier, material, i);
        for (int i = deepest; i > 0; i -= step) cmd.Blit(pyramid[i].Identifier, pyramid[i - step].Identifier, material, UpsamplePass);
        status.bloomRTId = pyramid[0].Identifier;
    }

    public override void FrameCleanup()
    {
        for (int i = 0; i < Levels; i++) pyramid[i].ReleaseTemporaryRT(cmd);
    }

    /// <summary>Sets the shader globals for the bloom.</summary>
    /// <param name="cameraBloom">The settings of the image's camera, which override those of the scene and the profile; null without any.</param>
    /// <param name="bloom">The threshold, in sRGB, and the intensity of the scene or the profile.</param>
    private void SetValues(RVPipelineEffectProfile profile, [BareReference] BloomOptimized? cameraBloom, (float Threshold, float Intensity) bloom)
    {
        if (cameraBloom is not null) bloom = (cameraBloom.values.threshold, cameraBloom.values.intensity);
        float threshold = new Color(bloom.Threshold, 0, 0).ToLinear().R;
        float scatter = Math.Clamp(profile.bloomScatter * (cameraBloom?.values.blurSize ?? 1), 0, 1);
        float maxBrightness = cameraBloom is { hdrMode: BloomOptimized.HdrOff } ? 1 : Clamp;
        cmd.SetGlobalVector(paramsId, new Vector4(scatter, maxBrightness, threshold, threshold * 0.5f));
        cmd.SetGlobalVector(tintId, new Vector4(ColorUtils.NormalizeTint(profile.bloomTint), bloom.Intensity));
        cmd.SetGlobalVector(weightsId, profile.bloomWeights);
        CoreUtils.SetKeyword(cmd, KeywordStrings.BLOOM_SCREEN, cameraBloom is { screenBlendMode: 0 });
    }

    private int AllocateLevels(RenderTextureDescription description, Vector4 scale, [BareReference] BloomOptimized? cameraBloom)
    {
        // Bloom is soft: a quarter of the size is hardly visible, and only a sixteenth of the work in software rendering.
        int smaller = cameraBloom is { quality: 0 } ? 8 : GraphicsDevice.IsSoftware ? 4 : 2;
        int deepest = Math.Clamp(cameraBloom is null ? Levels - 1 : 2 * cameraBloom.values.blurIterations, 1, Levels - 1);
        description = description with { Width = Math.Max(1, description.Width / smaller), Height = Math.Max(1, description.Height / smaller), Samples = 1, Format = TextureFormat.Rgba8 };
        Allocate(0, description);
        for (int i = 1; i <= deepest; i++)
        {
            float step = Mathx.Lerp(0.99f, 0.5f, scale[i - 1]);
            description = description with { Width = (int)(step * description.Width), Height = (int)(step * description.Height) };
            if (description.Width < 2 || description.Height < 2) return i - 1;
            Allocate(i, description);
        }

        return deepest;
    }

    private void Allocate(int level, RenderTextureDescription description)
    {
        // Another camera of this frame may have left a level of another size.
        pyramid[level].ReleaseTemporaryRT(cmd);
        pyramid[level].GetTemporaryRT(cmd, description, TextureFilter.Bilinear);
    }
}
