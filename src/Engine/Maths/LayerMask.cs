namespace Engine.Maths;

/// <summary>A set of object layers, one bit each.</summary>
[Exposed]
public readonly record struct LayerMask(uint Bits)
{
    public static readonly LayerMask All = new(uint.MaxValue);
    public static readonly LayerMask None = new(0);

    public static LayerMask Of(params ReadOnlySpan<int> layers)
    {
        uint bits = 0;
        foreach (int layer in layers) bits |= 1u << layer;
        return new LayerMask(bits);
    }

    public bool Contains(int layer) => (Bits & (1u << layer)) != 0;

    /// <summary>Converts a plain number, as game scripts write masks, with -1 for all layers.</summary>
    public static implicit operator LayerMask(int bits) => new((uint)bits);

    public static implicit operator int(LayerMask mask) => (int)mask.Bits;
}
