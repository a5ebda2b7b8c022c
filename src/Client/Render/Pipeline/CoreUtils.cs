using Engine.Graphics;
using KX.Utility;

namespace CustomPipeline;

/// <summary>Formats, materials and helper methods that all passes share.</summary>
public static class CoreUtils
{
    private const int FramesBetweenSearches = 30;

    private static readonly Dictionary<TextureFormat, bool> supportedFormats = [];
    private static readonly Dictionary<string, (Material? Material, int NextSearch)> materials = [];

    public static TextureFormat colorFormat { get; internal set; } = TextureFormat.R11G11B10F;

    /// <summary>The format of the depth copy that shaders read.</summary>
    public static TextureFormat depthFormat { get; internal set; } = TextureFormat.R16;

    public static TextureFormat shadowFormat { get; internal set; } = TextureFormat.ShadowMap;

    // ---- Render queues ---------------------------------------------------------------------------------------

    public static (int First, int Last) opaqueRenderQueue => (0, 2299);

    public static (int First, int Last) cutOutRenderQueue => (2300, 2699);

    public static (int First, int Last) transparentRenderQueue => (2700, 5000);

    /// <summary>
    /// The first and last render queue of distant objects. These are drawn only above the skyline, since the terrain hides everything below.
    /// </summary>
    internal const int FirstDistantQueue = 2490, LastDistantQueue = 2900;

    // ---- Materials of the passes: null until their shader is loaded --------------------------------------------

    public static Material? lutBuilderMat => Find("RV/Standard/LutBuilder");

    public static Material? blitMat => Find("RV/Standard/Blit");

    public static Material? copyDepthMat => Find("RV/Standard/CopyDepth");

    public static Material? bloomMat => Find("RV/Standard/Bloom");

    public static Material? ssaoMat => Find("RV/Standard/SSAO");

    public static Material? hbaoMat => Find("RV/Standard/HBAO");

    public static Material? cloudShaodwMat => Find("RV/Standard/CloudShadow");

    public static Material? uberMat => Find("RV/Standard/Uber");

    public static Material? planeSSRMat => Find("RV/Standard/PSSRToWorldPos");

    // ----------------------------------------------------------------------------------------------------------

    /// <summary>Returns whether render targets can have a format. Logs an error the first time that a format is not supported.</summary>
    public static bool SupportsRenderTextureFormat(TextureFormat format)
    {
        if (supportedFormats.TryGetValue(format, out bool known)) return known;
        bool supported = GraphicsDevice.Supports(format);
        if (!supported) GameLog.LogError($"Error!,Current Platform DO NOT support RenderTextureFormat: {format} !");
        return supportedFormats[format] = supported;
    }

    public static RenderTextureDescription CreateRenderTextureDescriptor(int width, int height, int depthBits, int samples, bool sRGB) =>
        new(Math.Max(1, width), Math.Max(1, height), colorFormat, depthBits, samples) { IsEncoded = sRGB };

    public static void SetKeyword(CommandBuffer cmd, string keyword, bool state) => cmd.SetKeyword(keyword, state);

    /// <summary>Returns the matrix from world space to a shadow map: its texture coordinates and depth, all 0 to 1.</summary>
    public static Matrix4x4 GetAdjustedMatrice(in Matrix4x4 projection, in Matrix4x4 view)
    {
        var clip = view * projection;
        if (RVRenderPipeline.asset.OrNull() is { forceReversedZBuffer: true })
            clip = view * (projection * Matrix4x4.CreateScale(1, 1, -1));
        return clip * Matrix4x4.CreateScale(0.5f) * Matrix4x4.CreateTranslation(0.5f, 0.5f, 0.5f);
    }

    public static void SetViewProjectionMatrices(CommandBuffer cmd, in Matrix4x4 view, in Matrix4x4 projection) => cmd.SetViewProjection(view, projection);

    private static Material? Find(string shader)
    {
        if (materials.TryGetValue(shader, out var known) && known.Material) return known.Material;
        // Shaders are loaded with the game's asset bundles. Searching for a missing one takes too long to do it in every frame.
        if (known.NextSearch > Time.FrameCount) return null;
        var material = Shader.Find(shader).OrNull() is { } found ? new Material(found) : null;
        materials[shader] = (material, Time.FrameCount + FramesBetweenSearches);
        return material;
    }
}
