/*
 * Holds the blending, depth, stencil and culling settings of a draw call as one value.
 * RenderState.Apply compares it with the settings made last and skips an equal one, while Blends
 * and UsesStencil tell whether those stages must be on at all. The enumerations have their own
 * numbers, which RenderState translates for OpenGL.
 */
namespace Engine.Graphics;

/// <summary>A blend factor. Materials can store the values of all enumerations in this file.</summary>
public enum BlendFactor
{
    Zero = 0,
    One = 1,
    TargetColor = 2,
    SourceColor = 3,
    OneMinusTargetColor = 4,
    SourceAlpha = 5,
    OneMinusSourceColor = 6,
    TargetAlpha = 7,
    OneMinusTargetAlpha = 8,
    SourceAlphaSaturate = 9,
    OneMinusSourceAlpha = 10,
}

public enum BlendOperation
{
    Add = 0,
    Subtract = 1,
    ReverseSubtract = 2,
    Min = 3,
    Max = 4,
}

/// <summary>The comparison of a depth or stencil test.</summary>
public enum Comparison
{
    /// <summary>
    /// Acts like Always, since RenderState.Test maps both to the same OpenGL test. Depth can still
    /// be written.
    /// </summary>
    Disabled = 0,
    Never = 1,
    Less = 2,
    Equal = 3,
    LessEqual = 4,
    Greater = 5,
    NotEqual = 6,
    GreaterEqual = 7,
    Always = 8,
}

public enum StencilOperation
{
    Keep = 0,
    Zero = 1,
    Replace = 2,
    IncrementClamp = 3,
    DecrementClamp = 4,
    Invert = 5,
    IncrementWrap = 6,
    DecrementWrap = 7,
}

/// <summary>The faces that are not drawn.</summary>
public enum CullMode
{
    Off = 0,
    Front = 1,
    Back = 2,
}

/// <summary>The fixed-function state of a draw call: blending, depth and stencil test, culling.</summary>
internal record struct FixedState()
{
    /// <summary>
    /// These initial values must match the OpenGL calls in RenderState.Reset. Only new FixedState()
    /// sets them: default leaves all fields zero, and a ColorMask of 0 writes no colour.
    /// </summary>
    public BlendFactor Source = BlendFactor.One;
    public BlendFactor Target = BlendFactor.Zero;
    public BlendFactor SourceOfAlpha = BlendFactor.One;
    public BlendFactor TargetOfAlpha = BlendFactor.Zero;
    public BlendOperation Blending = BlendOperation.Add;
    public Comparison DepthTest = Comparison.LessEqual;
    public bool DepthWrite = true;
    public CullMode Cull = CullMode.Back;
    /// <summary>
    /// The bits 1, 2, 4 and 8 enable red, green, blue and alpha, so 7 preserves the target's alpha.
    /// </summary>
    public byte ColorMask = 15;
    public float OffsetFactor;
    public float OffsetUnits;
    public Comparison StencilTest = Comparison.Always;
    public byte StencilReference;
    public byte StencilReadMask = 255;
    public byte StencilWriteMask = 255;
    public StencilOperation StencilPass;
    public StencilOperation StencilFail;
    public StencilOperation StencilDepthFail;

    /// <summary>
    /// One, Zero and Add give source * 1 + target * 0, the same result as no blending.
    /// </summary>
    public readonly bool Blends => Source != BlendFactor.One || Target != BlendFactor.Zero || SourceOfAlpha != BlendFactor.One
        || TargetOfAlpha != BlendFactor.Zero || Blending != BlendOperation.Add;

    public readonly bool UsesStencil => StencilTest is not (Comparison.Always or Comparison.Disabled)
        || StencilPass != StencilOperation.Keep || StencilFail != StencilOperation.Keep || StencilDepthFail != StencilOperation.Keep;
}
