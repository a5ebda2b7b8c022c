/*
 * Converts layer numbers to masks, which the pipeline tests against a camera's culling mask, and
 * names to property ids, which are computed once, when the class is initialized.
 */
using Engine.Graphics;
using KX.Const;

namespace CustomPipeline;

/// <summary>Property ids of shader globals and render targets, and layers as masks.</summary>
public static class KeywordIds
{
    public const uint uiLayer = 1u << LayerDefine.LAYER_UI;
    /// <summary>
    /// A camera with any of these bits in its culling mask counts as drawing the world, even if it
    /// draws the interface too.
    /// </summary>
    public const uint exceptUILayer = ~uiLayer;
    public const uint hudLayer = 1u << LayerDefine.LAYER_UI_TOPLOGO;
    public const uint particleLayer = 1u << LayerDefine.LAYER_TRANSPARENT_FX;
    public const uint groundLayer = 1u << LayerDefine.LAYER_GROUND;

    private const int TargetNames = 20;

    public static readonly int[] ColorTargets = Number("__ColorTarget");
    public static readonly int[] BackupTargets = Number("__BackupTarget");
    public static readonly int[] DepthTargets = Number("__DepthTarget");

    public static readonly PropertyId blitTexId = KeywordStrings.BlitTex;
    public static readonly PropertyId ShadowBiasId = KeywordStrings.ShadowBias;
    public static readonly PropertyId LightDirectionId = KeywordStrings.LightDirection;

    /// <summary>
    /// The index equals the suffix: entry 3 of ColorTargets is the id of "__ColorTarget3", and the
    /// last suffix is 19.
    /// </summary>
    private static int[] Number(string name) => [.. Enumerable.Range(0, TargetNames).Select(number => ((PropertyId)(name + number)).Value)];
}
