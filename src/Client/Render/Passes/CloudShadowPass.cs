/*
 * Draws a shade texture from the camera's image, then applies it to that image with a second blit.
 * Excute relies on IsWanted, whose checks also guarantee the profile and material that it uses
 * without null tests. Its inputs, among them the rays from RaysToCorners, reach the shader as
 * globals, and the temporary texture lives until FrameCleanup or the next wanted Excute.
 */
using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>
/// Draws moving cloud shadows over the scene, together with the ambient occlusion, which <see cref="SSAOPass"/> otherwise draws itself.
/// </summary>
internal sealed class CloudShadowPass : ScriptablePass
{
    private static readonly PropertyId raysId = "_FrustumCornersRay";
    private static readonly PropertyId factorId = "_CloudFactor";
    private static readonly PropertyId cloudId = "_CloudTex";
    private static readonly PropertyId shadowId = "_CloudShadowTex";
    private static readonly PropertyId colorId = "_ShadowColor";
    private static readonly PropertyId intensityId = "_CloudShadowIntensity";

    private RenderTargetHandle target = new("cloudShadowRt");

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        if (!IsWanted(status)) return;
        var (profile, material) = (status.effectSetting!, CoreUtils.cloudShaodwMat!);
        target.ReleaseTemporaryRT(cmd);
        target.GetTemporaryRT(cmd, DescribeShade(profile.cloudShadowDownSample) with { Format = TextureFormat.Rgba8 }, TextureFilter.Bilinear);

        // The remainder is taken before the cast, because a float below 36000 still resolves about
        // 0.004 seconds, while a much larger time would move the clouds in jerks. At 36010 seconds
        // and a speed of 0.01 the offset is 0.1.
        var offset = profile.cloudShadowUVSpeed * (float)(Time.GameTime % 36000);
        cmd.SetGlobalMatrix(raysId, RaysToCorners(renderer.camera));
        cmd.SetGlobalTexture(cloudId, profile.cloudShadowTex.OrNull() is { } clouds ? clouds : RenderTarget.None);
        cmd.SetGlobalFloat(intensityId, profile.cloudShadowIntensity);
        cmd.SetGlobalColor(colorId, profile.cloudShadowColor);
        cmd.SetGlobalVector(factorId, new Vector4(offset, profile.cloudShadowUVTiling.X, profile.cloudShadowUVTiling.Y));
        cmd.Blit(renderer.colorTarget.Identifier, target.Identifier, material);
        cmd.SetGlobalTexture(shadowId, target.Identifier);
        // Goes through the second texture because the colour target can't be read while it is
        // drawn to.
        cmd.Blit(target.Identifier, renderer.colorTarget.Identifier, material, 1);
        Commit();
        renderer.ReSetRenderTarget(status);
    }

    internal static bool IsWanted(in ContextStatus status) =>
        status is { effectSetting.cloudShadowEnable: true, copyDepth: true, mainLightIndex: >= 0 } && Quality.Current.HasAmbientOcclusion && CoreUtils.cloudShaodwMat;

    public override void FrameCleanup() => target.ReleaseTemporaryRT(cmd);

    /// <summary>
    /// Returns the vectors from the camera to the corners of the view, 1 metre ahead, in world space. One per row: lower left, lower right, upper
    /// right, upper left.
    /// </summary>
    private static Matrix4x4 RaysToCorners(Camera camera)
    {
        var transform = camera.Transform;
        // Half the view's height at distance 1. For 90 degrees and an aspect of 2 it is 1, so the
        // lower left ray goes 2 left, 1 down and 1 ahead. The rays stay unnormalised, so that
        // multiplying one by a view depth gives the offset from the camera.
        float height = MathF.Tan(camera.FieldOfView * Mathx.DegreesToRadians / 2);
        Vector3 up = transform.Up * height, right = transform.Right * (height * camera.Aspect), ahead = transform.Forward;
        Vector3 a = ahead - up - right, b = ahead - up + right, c = ahead + up + right, d = ahead + up - right;
        return new Matrix4x4(a.X, a.Y, a.Z, 0, b.X, b.Y, b.Z, 0, c.X, c.Y, c.Z, 0, d.X, d.Y, d.Z, 0);
    }
}
