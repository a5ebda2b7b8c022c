/*
 * Computes ambient occlusion by one of two methods, random sample points or horizons, each with
 * its own material. Excute checks the conditions, takes two textures of equal size, lets
 * DrawBySamples or DrawByHorizon draw and blur the occlusion between them, and publishes the one
 * that holds the result. It stays set for later passes until FrameCleanup releases both textures
 * and resets the global. SampleKernel keeps the sample points from one frame to the next.
 */
using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>Screen-space ambient occlusion (SSAO or HBAO): darkens corners and gaps between objects, based on the copied depth.</summary>
/// <remarks>When there are cloud shadows, their pass applies the occlusion as well, so that the whole image is redrawn only once.</remarks>
internal sealed class SSAOPass : ScriptablePass
{
    /// <summary>
    /// Both materials are drawn with these indices, so their shaders must keep the same order of
    /// passes.
    /// </summary>
    private const int OcclusionPass = 0;
    private const int BlurPass = 1;
    private const int CompositePass = 2;

    private static readonly PropertyId noiseId = "_NoiseTex";
    private static readonly PropertyId heightId = "Height";
    private static readonly PropertyId widthId = "Width";
    private static readonly PropertyId projectionId = "_CameraProjection";
    private static readonly PropertyId inverseProjectionId = "_InverseProjectionMatrix";
    private static readonly PropertyId kernelId = "_SampleKernelArray";
    private static readonly PropertyId kernelCountId = "_SampleKernelCount";
    private static readonly PropertyId kernelRadiusId = "_SampleKeneralRadius";
    private static readonly PropertyId occlusionId = "_AOTex";
    private static readonly PropertyId screenToViewId = "_ScreenToView";
    private static readonly PropertyId radiusId = "_Radius";
    private static readonly PropertyId maxRadiusId = "_MaxRadiusPixels";
    private static readonly PropertyId angleBiasId = "_AngleBias";
    private static readonly PropertyId intensityId = "_AOIntensity";
    private static readonly PropertyId blurRadiusId = "_BlurRadius";

    private readonly SampleKernel kernel = new();
    private RenderTargetHandle first = new("ssaoRt");
    private RenderTargetHandle second = new("ssaoTempRt");

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        // Both textures are taken together, so testing one is enough. Cleaning up before the
        // checks means that an early return leaves no old occlusion set.
        if (second.isActive) FrameCleanup();
        if (status.effectSetting is not { ssaoType: not SSAOType.Disabled } profile || !status.copyDepth || !Quality.Current.HasAmbientOcclusion) return;
        bool usesSampleKernel = profile.ssaoType == SSAOType.SampleKernel;
        if ((usesSampleKernel ? CoreUtils.ssaoMat : CoreUtils.hbaoMat).OrNull() is not { } material) return;

        var size = Allocate(usesSampleKernel ? profile.ssaoDownSample : profile.hbaoDownSample);
        var occlusion = usesSampleKernel ? DrawBySamples(profile, material, size) : DrawByHorizon(profile, material, size);
        cmd.SetGlobalTexture(occlusionId, occlusion);
        // Without a material, the blit replaces the image by the occlusion itself, whether or not
        // cloud shadows are wanted.
        if (profile.ssaoOnlyShowAO) cmd.Blit(occlusion, renderer.colorTarget.Identifier);
        else if (!CloudShadowPass.IsWanted(status)) cmd.Blit(occlusion, renderer.colorTarget.Identifier, material, CompositePass);
        Commit();
        renderer.ReSetRenderTarget(status);
    }

    public override void FrameCleanup()
    {
        first.ReleaseTemporaryRT(cmd);
        second.ReleaseTemporaryRT(cmd);
        cmd.SetGlobalTexture(occlusionId, RenderTarget.None);
    }

    private RenderTextureDescription Allocate(int halvings)
    {
        var size = DescribeShade(halvings);
        first.GetTemporaryRT(cmd, size, TextureFilter.Bilinear);
        second.GetTemporaryRT(cmd, size, TextureFilter.Bilinear);
        return size;
    }

    private RenderTarget DrawBySamples(RVPipelineEffectProfile profile, Material material, in RenderTextureDescription size)
    {
        kernel.Prepare(profile.ssaoSampleKernelCount);
        Matrix4x4.Invert(renderer.camera.ProjectionMatrix, out var back);
        cmd.SetGlobalTexture(noiseId, profile.ssaoNosie.OrNull() is { } noise ? noise : RenderTarget.None);
        cmd.SetGlobalFloat(widthId, size.Width);
        cmd.SetGlobalFloat(heightId, size.Height);
        cmd.SetGlobalMatrix(projectionId, renderer.camera.ProjectionMatrix);
        cmd.SetGlobalMatrix(inverseProjectionId, back);
        // A count of zero or less gives no points: the upload is skipped, and the shader gets 0 as
        // the count.
        if (kernel.Points.Count > 0) cmd.SetGlobalVectors(kernelId, kernel.Span);
        cmd.SetGlobalInt(kernelCountId, kernel.Points.Count);
        cmd.SetGlobalFloat(kernelRadiusId, profile.ssaoSampleKernelRadius);
        cmd.Blit(renderer.colorTarget.Identifier, first.Identifier, material, OcclusionPass);
        // Blurs sideways into the second texture, then vertically back into the first, which
        // therefore holds the result.
        Blur(first, second, material, new Vector4(profile.ssaoBlurRadius, 0, 0, 0));
        Blur(second, first, material, new Vector4(0, profile.ssaoBlurRadius, 0, 0));
        return first.Identifier;
    }

    private RenderTarget DrawByHorizon(RVPipelineEffectProfile profile, Material material, in RenderTextureDescription size)
    {
        var camera = renderer.camera;
        // Half the height and width of the view at distance 1 from the camera.
        float y = MathF.Tan(camera.FieldOfView * Mathx.DegreesToRadians / 2), x = y * size.Width / size.Height;
        // The lower limit keeps the division by the squared radius finite when the profile has 0.
        float radius = MathF.Max(profile.hbaoRadius, 0.01f);
        // First comes half the radius in pixels at distance 1. With a field of view of 90 degrees
        // y is 1, so a height of 1000 and a radius of 2 give 2 * 0.5 * 500 = 500, and the second
        // value is -1 / 4.
        cmd.SetGlobalVector(radiusId, new Vector4(radius * 0.5f * (size.Height / (2 * y)), -1 / (radius * radius), 0, 0));
        cmd.SetGlobalFloat(angleBiasId, profile.hbaoBias);
        cmd.SetGlobalFloat(intensityId, profile.hbaoIntensity);
        cmd.SetGlobalFloat(maxRadiusId, profile.hbaoMaxRadiusPixels);
        // Two factors, then two offsets: they take 0 to -x and y, and 1 to x and -y.
        cmd.SetGlobalVector(screenToViewId, new Vector4(2 * x, -2 * y, -x, y));
        cmd.Blit(renderer.colorTarget.Identifier, first.Identifier, material, OcclusionPass);
        // A single blur with both radii, so here the result ends in the second texture.
        Blur(first, second, material, new Vector4(profile.ssaoBlurRadius, profile.ssaoBlurRadius, 0, 0));
        return second.Identifier;
    }

    private void Blur(in RenderTargetHandle from, in RenderTargetHandle to, Material material, Vector4 radius)
    {
        cmd.SetGlobalVector(blurRadiusId, radius);
        cmd.Blit(from.Identifier, to.Identifier, material, BlurPass);
    }
}

/// <summary>Random points in a hemisphere, denser towards its centre, at which ambient occlusion is sampled.</summary>
internal sealed class SampleKernel
{
    public List<Vector4> Points { get; } = [];

    /// <summary>
    /// A view of the list's own storage: take it after Prepare, and don't keep it while the list
    /// changes.
    /// </summary>
    public ReadOnlySpan<Vector4> Span => System.Runtime.InteropServices.CollectionsMarshal.AsSpan(Points);

    public void Prepare(int count)
    {
        // Points are random, so they are kept while the count is the same; otherwise the pattern
        // would change with each frame.
        if (count == Points.Count) return;
        Points.Clear();
        for (int i = 0; i < count; i++)
        {
            float share = (float)i / count;
            var point = new Vector4(Between(-1, 1), Between(-1, 1), Between(0, 1), 1);
            // Squaring the share crowds the points near the centre: for a count of 4 the factors
            // are about 0.01, 0.07, 0.26 and 0.57.
            Points.Add(Vector4.Normalize(point) * Mathx.Lerp(0.01f, 1, share * share));
        }

        static float Between(float least, float most) => Mathx.Lerp(least, most, Random.Shared.NextSingle());
    }
}
