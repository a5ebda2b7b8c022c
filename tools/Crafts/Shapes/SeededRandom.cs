namespace Crafts.Shapes;

/// <summary>A random number generator with a seed, so that generated content is the same in each build.</summary>
public sealed class SeededRandom(int seed)
{
    private readonly Random random = new(seed);

    /// <summary>Returns a random number between two bounds.</summary>
    public float Between(float from, float to) => from + ((to - from) * random.NextSingle());

    /// <summary>Returns a random integer between two bounds, both included.</summary>
    public int Between(int from, int to) => random.Next(from, to + 1);

    /// <summary>Returns a random direction, uniformly distributed.</summary>
    public Vector3 Direction()
    {
        float height = Between(-1f, 1), side = MathF.Sqrt(1 - (height * height));
        var (sin, cos) = MathF.SinCos(Between(0, MathF.Tau));
        return new Vector3(cos * side, height, sin * side);
    }

    /// <summary>Returns a slightly lighter or darker variant of a colour.</summary>
    /// <param name="amount">The greatest change of the brightness, as a fraction.</param>
    public Color Shade(Color color, float amount = 0.06f) => (color * (1 + Between(-amount, amount))).WithAlpha(color.A);
}
