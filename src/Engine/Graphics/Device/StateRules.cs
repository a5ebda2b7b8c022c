/*
 * Turns the state a shader pass declares into a FixedState for one material. Each setting is a
 * StateNumber, which holds either a constant or a material property and is resolved through its
 * own In. StateRules starts with a default for each setting and its In resolves them together,
 * casting the floats to enums, bytes or a flag. Nothing is cached here, so a changed property
 * shows in the next call.
 */
namespace Engine.Graphics;

/// <summary>A value of the fixed-function state: a constant, or the name of a material property.</summary>
internal readonly record struct StateNumber(float Constant, PropertyId Property)
{
    /// <summary>
    /// Lets the defaults below be plain floats: the default PropertyId has the value 0, which In
    /// takes as the mark of a constant.
    /// </summary>
    public static implicit operator StateNumber(float constant) => new(constant, default);

    public float In(Material material) => Property.Value == 0 ? Constant : material.GetFloat(Property);
}

/// <summary>The fixed-function state of a shader pass, as the shader declares it.</summary>
internal sealed record StateRules
{
    public StateNumber Source { get; set; } = (float)BlendFactor.One;
    public StateNumber Target { get; set; } = (float)BlendFactor.Zero;
    /// <summary>
    /// Null means that alpha follows the colour factor, even where that one comes from a property.
    /// </summary>
    public StateNumber? SourceOfAlpha { get; set; }
    public StateNumber? TargetOfAlpha { get; set; }
    public StateNumber Blending { get; set; } = (float)BlendOperation.Add;
    public StateNumber DepthTest { get; set; } = (float)Comparison.LessEqual;
    public StateNumber DepthWrite { get; set; } = 1;
    public StateNumber Cull { get; set; } = (float)CullMode.Back;
    /// <summary>
    /// 15 sets the four lowest bits; In narrows the number to a byte, so it must lie within 0 to
    /// 255.
    /// </summary>
    public StateNumber ColorMask { get; set; } = 15;
    public StateNumber OffsetFactor { get; set; } = 0;
    public StateNumber OffsetUnits { get; set; } = 0;
    public StateNumber StencilTest { get; set; } = (float)Comparison.Always;
    public StateNumber StencilReference { get; set; } = 0;
    public StateNumber StencilReadMask { get; set; } = 255;
    public StateNumber StencilWriteMask { get; set; } = 255;
    public StateNumber StencilPass { get; set; } = (float)StencilOperation.Keep;
    public StateNumber StencilFail { get; set; } = (float)StencilOperation.Keep;
    public StateNumber StencilDepthFail { get; set; } = (float)StencilOperation.Keep;

    public FixedState In(Material material)
    {
        // Resolved first because alpha may reuse it. The cast drops any fraction: a property of
        // 5.9 selects the factor numbered 5.
        var source = (BlendFactor)Source.In(material);
        var target = (BlendFactor)Target.In(material);
        return new FixedState
        {
            Source = source,
            Target = target,
            SourceOfAlpha = SourceOfAlpha is { } ownSource ? (BlendFactor)ownSource.In(material) : source,
            TargetOfAlpha = TargetOfAlpha is { } ownTarget ? (BlendFactor)ownTarget.In(material) : target,
            Blending = (BlendOperation)Blending.In(material),
            DepthTest = (Comparison)DepthTest.In(material),
            DepthWrite = DepthWrite.In(material) != 0,
            Cull = (CullMode)Cull.In(material),
            ColorMask = (byte)ColorMask.In(material),
            OffsetFactor = OffsetFactor.In(material),
            OffsetUnits = OffsetUnits.In(material),
            StencilTest = (Comparison)StencilTest.In(material),
            StencilReference = (byte)StencilReference.In(material),
            StencilReadMask = (byte)StencilReadMask.In(material),
            StencilWriteMask = (byte)StencilWriteMask.In(material),
            StencilPass = (StencilOperation)StencilPass.In(material),
            StencilFail = (StencilOperation)StencilFail.In(material),
            StencilDepthFail = (StencilOperation)StencilDepthFail.In(material),
        };
    }
}
