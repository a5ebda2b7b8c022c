using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>The colour of a particle at a fraction of its lifetime, <see cref="percent"/>, from 0 to 1.</summary>
[Record]
public struct ColorNode
{
    public Color color;
    public float percent;

    /// <summary>Whether the colour blends into that of the next node. Otherwise it stays constant until that node.</summary>
    public bool lerp;
}

/// <summary>The alpha of a particle at a fraction of its lifetime, <see cref="percent"/>, from 0 to 1.</summary>
[Record]
public struct AlphaNode
{
    public float alpha;
    public float percent;
    public bool lerp;
}

/// <summary>Animates the material of one mesh over a short lifetime: a particle system with a single particle, at a fraction of the cost.</summary>
public class LightweightParticleSystem : Behaviour
{
    private static readonly PropertyId exponent = "_Exp", dissolved = "_DissolveInt", mainPlacement = "_MainTex_ST", noisePlacement = "_NoiseTex_ST",
        maskPlacement = "_MaskTex_ST", billboard = "_BillboardData", tint = "_TintColor", added = "_AddTexColor", fresnel = "_FresnelColor";

    /// <summary>The default tiling (1, 1) and offset (0, 0) of a texture.</summary>
    private static readonly Vector4 defaultTilingAndOffset = new(1, 1, 0, 0);

    // ---- Lifetime --------------------------------------------------------------------------------------------

    public float lifeTime = 1;
    public float delay;
    public bool looping;

    /// <summary>Seconds between two repetitions. Meanwhile the mesh keeps its last look.</summary>
    public float interval;
    public MeshRenderer? meshRenderer;
    public int sortingOrder;

    // ---- Material values over the lifetime -------------------------------------------------------------------

    public bool useFresnel_Exp;
    public float initExp;
    public AnimationCurve Fresnel_Exp = new();

    public bool useDissolve;
    public float initDissolve;
    public AnimationCurve Dissolve = new();

    public bool useMainTex_Offset;
    public Vector4 initMainTex_Offset = defaultTilingAndOffset;
    public AnimationCurve MainTex_Offset_X = new();
    public AnimationCurve MainTex_Offset_Y = new();

    public bool useNoiseTex_Offset;
    public Vector4 initNoiseTex_Offset = defaultTilingAndOffset;
    public AnimationCurve NoiseTex_Offset_X = new();
    public AnimationCurve NoiseTex_Offset_Y = new();

    public bool useMaskTex_Offset;
    public Vector4 initMaskTex_Offset = defaultTilingAndOffset;
    public AnimationCurve MaskTex_Offset_X = new();
    public AnimationCurve MaskTex_Offset_Y = new();

    /// <summary>The maximum random horizontal offsets of main texture (x), noise (y) and mask (z), chosen again for each repetition.</summary>
    public Vector3 uvRandomOffsetsU;

    /// <summary>The maximum random vertical offsets of main texture (x), noise (y) and mask (z), chosen again for each repetition.</summary>
    public Vector3 uvRandomOffsetsV;

    public bool useTintColorNode;
    public ColorNode[] TintColorNodes = [];

    /// <summary>The alpha over the lifetime. Replaces the alpha of the colours if there are at least two nodes.</summary>
    public AlphaNode[] TintAlphaNodes = [];
    public Color initTintColor = Color.White;
    public Color initAddColor = Color.White;
    public Color initFresnelColor = Color.White;

    // ---- State -----------------------------------------------------------------------------------------------

    private EffectClock age;
    private float timePercent;
    private bool playing;

    /// <summary>Whether the <see cref="delay"/> before the animation is still running.</summary>
    private bool waiting;
    private Vector3 offsetsU;
    private Vector3 offsetsV;

    /// <summary>Whether the shader has a Fresnel colour. Setting it in vain would prevent batching.</summary>
    private bool hasFresnel;

    protected override void OnEnable()
    {
        age.Begin(delay);
        timePercent = 0;
        DrawOffsets();
        hasFresnel = meshRenderer.OrNull()?.SharedMaterial.OrNull()?.HasProperty(fresnel) ?? false;
        (playing, waiting) = (true, delay > 0);
        Show(!waiting);
        // In this frame, the late update may already be over.
        if (!waiting && meshRenderer) Paint(meshRenderer);
    }

    protected override void OnDisable()
    {
        playing = false;
        Show(false);
    }

    /// <summary>Advances the age, and updates the material from it and from the object's scale and roll.</summary>
    protected override void OnLateFrame()
    {
        if (!playing || !meshRenderer) return;
        age.Advance();
        if (age.Seconds < 0) return;
        if (looping && age.TryRestart(lifeTime + interval)) DrawOffsets();
        // Even with a very short lifetime, it is visible in one frame.
        if (age.Seconds < lifeTime || waiting)
        {
            waiting = false;
            timePercent = age.Seconds < lifeTime ? age.Seconds / lifeTime : 0;
            Show(true);
            Paint(meshRenderer);
        }
        else if (!looping)
        {
            playing = false;
            Show(false);
        }
    }

    private void DrawOffsets()
    {
        if (uvRandomOffsetsU == default && uvRandomOffsetsV == default) return;
        offsetsU = uvRandomOffsetsU * RandomOfFrame(0);
        offsetsV = uvRandomOffsetsV * RandomOfFrame(3);
    }

    /// <summary>
    /// Returns three random numbers from 0 to 1. Within a frame they are the same for all effects, so that the parts of one effect match.
    /// </summary>
    /// <param name="first">0 for the first three numbers of the frame, 3 for the next three.</param>
    private static Vector3 RandomOfFrame(int first)
    {
        uint seed = (uint)((Time.FrameCount * 6) + first);
        return new Vector3(Hash(seed), Hash(seed + 1), Hash(seed + 2));
    }

    private static float Hash(uint number)
    {
        number = (number ^ 61 ^ (number >> 16)) * 9;
        number = (number ^ (number >> 4)) * 0x27d4eb2d;
        return (number ^ (number >> 15)) / (float)uint.MaxValue;
    }

    private void Show(bool shown)
    {
        if (meshRenderer && meshRenderer.Enabled != shown) meshRenderer.Enabled = shown;
    }

    // ---- Current material values -----------------------------------------------------------------------------

    private void Paint(MeshRenderer renderer)
    {
        float t = timePercent;
        var block = renderer.BlockInPlace;
        block.Clear();
        if (useFresnel_Exp) block.SetFloat(exponent, Fresnel_Exp.Evaluate(t) + initExp);
        if (useDissolve) block.SetFloat(dissolved, Dissolve.Evaluate(t) + initDissolve);
        if (useMainTex_Offset) block.SetVector(mainPlacement, initMainTex_Offset + Offset(MainTex_Offset_X, MainTex_Offset_Y, offsetsU.X, offsetsV.X));
        if (useNoiseTex_Offset) block.SetVector(noisePlacement, initNoiseTex_Offset + Offset(NoiseTex_Offset_X, NoiseTex_Offset_Y, offsetsU.Y, offsetsV.Y));
        if (useMaskTex_Offset) block.SetVector(maskPlacement, initMaskTex_Offset + Offset(MaskTex_Offset_X, MaskTex_Offset_Y, offsetsU.Z, offsetsV.Z));
        if (useTintColorNode) PaintColors(block);
        block.SetVector(billboard, new Vector4(Transform.WorldScale, Transform.LocalEulerAngles.Z * Mathx.DegreesToRadians));
        renderer.SortingOrder = sortingOrder;
    }

    private Vector4 Offset(AnimationCurve x, AnimationCurve y, float offsetU, float offsetV) => new(0, 0, x.Evaluate(timePercent) + offsetU, y.Evaluate(timePercent) + offsetV);

    private void PaintColors(MaterialBlock block)
    {
        var color = ColorAt(timePercent);
        float alpha = TintAlphaNodes.Length > 1 ? AlphaAt(timePercent) : color.A;
        color = color.WithAlpha(alpha);
        block.SetColor(tint, color * initTintColor);
        block.SetColor(added, initAddColor * alpha);
        if (hasFresnel) block.SetColor(fresnel, color * initFresnelColor);
    }

    private Color ColorAt(float t)
    {
        if (TintColorNodes.Length == 0) return Color.White;
        int next = 1;
        while (next < TintColorNodes.Length && TintColorNodes[next].percent <= t) next++;
        var from = TintColorNodes[next - 1];
        if (next >= TintColorNodes.Length || !from.lerp) return from.color;
        var to = TintColorNodes[next];
        return Color.Lerp(from.color, to.color, (t - from.percent) / (to.percent - from.percent));
    }

    private float AlphaAt(float t)
    {
        int next = 1;
        while (next < TintAlphaNodes.Length && TintAlphaNodes[next].percent <= t) next++;
        var from = TintAlphaNodes[next - 1];
        if (next >= TintAlphaNodes.Length || !from.lerp) return from.alpha;
        var to = TintAlphaNodes[next];
        return Mathx.Lerp(from.alpha, to.alpha, (t - from.percent) / (to.percent - from.percent));
    }
}
