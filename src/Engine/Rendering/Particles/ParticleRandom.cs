namespace Engine.Rendering.Particles;

/// <summary>The random number generator of one particle system. It is separate from the game's, whose sequence must be reproducible.</summary>
internal sealed class ParticleRandom(uint seed)
{
    private uint state = (seed * 2654435761) | 1;

    public uint NextBits()
    {
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return state;
    }

    /// <summary>Returns a number from 0 up to, but not including, 1.</summary>
    public float Next() => (NextBits() >> 8) * (1f / (1 << 24));

    /// <summary>Returns a number between the two values of a range.</summary>
    public float In(Vector2 range) => range.X + ((range.Y - range.X) * Next());

    /// <summary>Returns a uniformly distributed direction.</summary>
    public Vector3 Direction()
    {
        float height = (2 * Next()) - 1, side = MathF.Sqrt(1 - (height * height));
        var (sin, cos) = MathF.SinCos(Next() * MathF.Tau);
        return new Vector3(cos * side, height, sin * side);
    }
}
