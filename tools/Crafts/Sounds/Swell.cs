using Crafts.Shapes;

namespace Crafts.Sounds;

/// <summary>Slow, soft ups and downs that come round again after a time.</summary>
public sealed class Swell(int seed, float length)
{
    private readonly Noise noise = new(seed);

    /// <summary>0 to 1, about once up and down in so many seconds.</summary>
    public float At(float time, float pace)
    {
        // Going round a circle brings the noise back to where it began.
        var (sin, cos) = MathF.SinCos(time / length * MathF.Tau);
        float radius = length / pace / MathF.Tau * 2;
        return Math.Clamp(0.5f + (1.3f * noise.Fractal(new Vector3(cos * radius, sin * radius, 0.5f), 2)), 0, 1);
    }
}
