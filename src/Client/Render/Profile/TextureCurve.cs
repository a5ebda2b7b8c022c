using Engine.Graphics;

namespace CustomPipeline;

/// <summary>A curve that shaders read from a texture.</summary>
[Record]
public sealed class TextureCurve
{
    private const int Samples = 128;

    public AnimationCurve m_Curve = new();

    /// <summary>The value of a curve without keys.</summary>
    public float m_ZeroValue;

    /// <summary>Whether the curve is periodic, as for hues.</summary>
    public bool m_Loop;
    public float m_Range = 1;

    private AnimationCurve? loopingCurve;
    private Texture2D? texture;
    private bool isLoopingCurveDirty = true;
    private bool isTextureDirty = true;

    public TextureCurve()
    {
    }

    public TextureCurve(AnimationCurve curve, float zeroValue, bool loop) => (m_Curve, m_ZeroValue, m_Loop) = (curve, zeroValue, loop);

    public int length => m_Curve.Length;

    internal int Version { get; private set; }

    /// <summary>Marks the curve as changed, so that its texture is updated.</summary>
    public void SetDirty()
    {
        isLoopingCurveDirty = isTextureDirty = true;
        Version++;
    }

    public float Evaluate(float time)
    {
        if (length == 0) return m_ZeroValue;
        if (!m_Loop || length == 1) return m_Curve.Evaluate(time);
        if (isLoopingCurveDirty || loopingCurve is null) loopingCurve = CreateLoop();
        isLoopingCurveDirty = false;
        return loopingCurve.Evaluate(time);
    }

    public Texture2D GetTexture()
    {
        if (texture && !isTextureDirty) return texture!;
        if (!texture) texture = new Texture2D(Samples, 1, ChooseFormat()) { Name = "CurveTexture", Wrap = TextureWrap.Clamp };
        isTextureDirty = false;
        for (int i = 0; i < Samples; i++) texture!.SetPixel(i, 0, new Color(Evaluate(i / (Samples - 1f)), 0, 0));
        return texture!;
    }

    /// <summary>Returns a periodic copy of the curve: the last key is repeated one period earlier, and the first one a period later.</summary>
    private AnimationCurve CreateLoop()
    {
        var (first, last) = (m_Curve.Keys[0], m_Curve.Keys[^1]);
        var loop = m_Curve.Clone();
        loop.AddKey(last with { Time = last.Time - m_Range });
        loop.AddKey(first with { Time = first.Time + m_Range });
        return loop;
    }

    private static TextureFormat ChooseFormat() =>
        CoreUtils.SupportsRenderTextureFormat(TextureFormat.R16F) ? TextureFormat.R16F : CoreUtils.SupportsRenderTextureFormat(TextureFormat.R8) ? TextureFormat.R8 : TextureFormat.Rgba8;
}
