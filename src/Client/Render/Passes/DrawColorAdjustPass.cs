using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>Bakes the colour grading of a profile into a lookup table (LUT), which the final pass samples.</summary>
internal sealed class DrawColorAdjustPass : ScriptablePass
{
    /// <summary>Width and height of each slice of the colour lookup table. The slices lie side by side, one for each level of blue.</summary>
    private const int Size = 32;

    /// <summary>The number of slices of the lookup table: so many that the final pass needs to read only one of them for each pixel.</summary>
    private const int Slices = 128;

    private static readonly PropertyId lut = KeywordStrings.InternalLut;
    private static readonly PropertyId scaleOffset = "_LutScaleOffset";

    /// <summary>The neutral value of lift, gamma, gain and the tonal ranges: white, and no change of brightness.</summary>
    private static readonly Vector4 neutral = new(1, 1, 1, 0);

    /// <summary>One lookup table for each profile. With a single one, cameras with different profiles would rebuild it in every frame.</summary>
    private readonly List<Table> tables = [];

    /// <summary>All settings on which the content of a lookup table for colour grading depends.</summary>
    private record struct Grading(RVPipelineEffectProfile Profile, TonemapMode Tonemap, Vector4 Lift, Vector4 Gamma, Vector4 Gain, int Curves);

    private sealed class Table
    {
        public RenderTexture? Colors;
        public Grading Baked;
    }

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        if (!(status.isLastWorldCamera || status.gradesTexture) || status.effectSetting is not { } profile) return;
        cmd.SetGlobalVector(scaleOffset, new Vector4(1f / (Slices * Size), 1f / Size, Size - 1, MathF.Pow(2, profile.exposure)));
        if (CoreUtils.lutBuilderMat is not { } material) return;

        var wanted = new Grading(profile, RVRenderPipeline.asset!.tonemapMode, profile.useLift ? profile.lift : neutral,
            profile.useGamma ? profile.gamma : neutral, profile.useGain ? profile.gain : neutral, profile.colorCurves.Version);
        var table = FindTable(profile);
        if (status.needReBuildLut && (!table.Colors || wanted != table.Baked)) Bake(table, material, wanted);
        // During the shader warm-up the camera doesn't draw everything, so the table may be empty.
        if (renderer.camera.Warmth < 1) table.Baked = default;
        cmd.SetGlobalTexture(lut, table.Colors);
        Commit();
        renderer.ReSetRenderTarget(status);
    }

    public override void Dispose()
    {
        foreach (var table in tables) EngineObject.DestroyNow(table.Colors);
        tables.Clear();
    }

    /// <summary>Returns the lookup table for a profile. A new profile reuses the table of one that was destroyed.</summary>
    private Table FindTable(RVPipelineEffectProfile profile)
    {
        Table? free = null;
        foreach (var table in tables)
        {
            if (table.Baked.Profile == profile) return table;
            if (!table.Baked.Profile) free = table;
        }

        if (free is null) tables.Add(free = new Table());
        return free;
    }

    private void Bake(Table table, Material material, in Grading grading)
    {
        if (!table.Colors) table.Colors = new RenderTexture(Slices * Size, Size, CoreUtils.colorFormat) { Name = KeywordStrings.InternalLut, Filter = TextureFilter.Bilinear };
        table.Baked = grading;

        var (lift, gamma, gain) = ColorUtils.PrepareLiftGammaGain(grading.Lift, grading.Gamma, grading.Gain);
        material.SetVector("_Lut_Params", new Vector4(Size, 0.5f / (Slices * Size), 0.5f / Size, Size / (Size - 1f)));
        material.SetVector("_Lift", lift);
        material.SetVector("_Gamma", gamma);
        material.SetVector("_Gain", gain);
        SetFixedValues(material);
        for (int i = 0; i < ColorCurves.Names.Length; i++) material.SetTexture(ColorCurves.Names[i], grading.Profile.colorCurves.Active(i).GetTexture());
        material.SetKeyword(KeywordStrings.TONEMAP_ACES, grading.Tonemap == TonemapMode.ACES);
        material.SetKeyword(KeywordStrings.TONEMAP_NEUTRAL, grading.Tonemap == TonemapMode.Neutral);
        cmd.Blit(RenderTarget.None, table.Colors, material);
    }

    /// <summary>Sets neutral values for the kinds of colour grading that the shader supports but no profile uses.</summary>
    private static void SetFixedValues(Material material)
    {
        var (shadows, midtones, highlights) = ColorUtils.PrepareShadowsMidtonesHighlights(neutral, neutral, neutral);
        material.SetVector("_Shadows", shadows);
        material.SetVector("_Midtones", midtones);
        material.SetVector("_Highlights", highlights);
        material.SetVector("_ShaHiLimits", new Vector4(0, 0.3f, 0.55f, 1));
        material.SetVector("_SplitShadows", new Vector4(0.5f, 0.5f, 0.5f, 0));
        material.SetVector("_SplitHighlights", new Vector4(0.5f, 0.5f, 0.5f, 0));
        material.SetVector("_ColorBalance", new Vector4(ColorUtils.ColorBalanceToLMSCoeffs(0, 0), 0));
        material.SetVector("_ColorFilter", Vector4.One);
        material.SetVector("_ChannelMixerRed", Vector4.UnitX);
        material.SetVector("_ChannelMixerGreen", Vector4.UnitY);
        material.SetVector("_ChannelMixerBlue", Vector4.UnitZ);
        material.SetVector("_HueSatCon", new Vector4(0, 1, 1, 0));
    }
}
