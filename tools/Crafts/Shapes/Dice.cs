namespace Crafts.Shapes;

/// <summary>Chance that a seed repeats, so that a tree stays the same tree.</summary>
public sealed class Dice(int seed)
{
    private readonly Random random = new(seed);

    /// <summary>Any number between the two.</summary>
    public float Between(float from, float to) => from + ((to - from) * random.NextSingle());

    /// <summary>A whole number, both bounds included.</summary>
    public int Between(int from, int to) => random.Next(from, to + 1);

    /// <summary>A direction, all being equally likely.</summary>
    public Vector3 Direction()
    {
        float height = Between(-1f, 1), side = MathF.Sqrt(1 - (height * height));
        var (sin, cos) = MathF.SinCos(Between(0, MathF.Tau));
        return new Vector3(cos * side, height, sin * side);
    }

    /// <summary>A colour a little lighter or darker than the given one.</summary>
    public Color Shade(Color color, float amount = 0.06f) => (color * (1 + Between(-amount, amount))).WithAlpha(color.A);
}
