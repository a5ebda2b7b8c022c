namespace Engine.Rendering.Particles;

/// <summary>Lookup table for the size and colour of a particle over its lifetime, as factors of the initial ones.</summary>
internal sealed class LifeTable
{
    private const int Steps = 64;

    private readonly float[] sizes = new float[Steps + 1];
    private readonly Vector4[] colors = new Vector4[Steps + 1];

    public LifeTable(AnimationCurve size, Gradient color)
    {
        for (int i = 0; i <= Steps; i++)
        {
            sizes[i] = size.Length == 0 ? 1 : size.Evaluate(i / (float)Steps);
            colors[i] = color.Evaluate(i / (float)Steps);
            LargestSize = MathF.Max(LargestSize, sizes[i]);
        }
    }

    public float LargestSize { get; }

    /// <summary>Returns the factors on a particle's initial size and colour.</summary>
    /// <param name="elapsed">The elapsed fraction of the lifetime, 0 to 1.</param>
    public void At(float elapsed, out float size, out Vector4 color)
    {
        int step = Math.Clamp((int)(elapsed * Steps), 0, Steps);
        (size, color) = (sizes[step], colors[step]);
    }
}
