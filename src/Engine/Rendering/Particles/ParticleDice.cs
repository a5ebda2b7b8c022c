namespace Engine.Rendering.Particles;

/// <summary>Chance for one particle system. It leaves the game's own chance alone, which a seed must repeat.</summary>
internal sealed class ParticleDice(uint seed)
{
    private uint state = (seed * 2654435761) | 1;

    public uint NextBits()
    {
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return state;
    }

    /// <summary>From 0 up to, but not including, 1.</summary>
    public float Next() => (NextBits() >> 8) * (1f / (1 << 24));

    /// <summary>From the first number of a pair to the second.</summary>
    public float In(Vector2 range) => range.X + ((range.Y - range.X) * Next());

    /// <summary>A direction, all being equally likely.</summary>
    public Vector3 Direction()
    {
        float height = (2 * Next()) - 1, side = MathF.Sqrt(1 - (height * height));
        var (sin, cos) = MathF.SinCos(Next() * MathF.Tau);
        return new Vector3(cos * side, height, sin * side);
    }
}
