using Crafts.Shapes;

namespace Crafts.Sounds;

/// <summary>Slow random variations that loop seamlessly.</summary>
/// <param name="length">The duration of the loop, in seconds.</param>
public sealed class Swell(int seed, float length)
{
    private readonly Noise noise = new(seed);

    /// <summary>Returns the slowly varying value at a time in seconds, from 0 to 1.</summary>
    /// <param name="pace">The approximate time in which the value rises and falls once, in seconds.</param>
    public float At(float time, float pace)
    {
        // Sampling the noise along a circle returns it to its start value.
        var (sin, cos) = MathF.SinCos(time / length * MathF.Tau);
        float radius = length / pace / MathF.Tau * 2;
        return Math.Clamp(0.5f + (1.3f * noise.Fractal(new Vector3(cos * radius, sin * radius, 0.5f), 2)), 0, 1);
    }
}
