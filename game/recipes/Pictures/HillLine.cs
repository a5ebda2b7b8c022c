using Engine.Graphics;

namespace Recipes.Pictures;

/// <summary>The silhouette of a wooded hill: white, and transparent above.</summary>
public sealed class HillLine : Recipe<Texture2D>
{
    /// <summary>Samples of the hill's height per pixel column, for smooth steep edges.</summary>
    private const int Fine = 4;

    public int Width = 2048;
    public int Height = 256;
    public int Seed = 1;

    /// <summary>Maximum height of the trees, as a fraction of the image's height. Must be greater than 0.</summary>
    public float Trees = 0.16f;

    protected override Texture2D Build(RecipeContext context)
    {
        // The trees are spaced by their height.
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(Trees);
        var noise = new Noise(Seed);
        var dice = new SeededRandom(Seed);
        int columns = Width * Fine;
        float[] line = [.. Enumerable.Range(0, columns).Select(x => 0.52f + (0.42f * noise.Fractal(new Vector3(x * 3.2f / columns, 0.5f, 0), 3)))];
        float[] tops = [.. line];
        for (float x = 0; x < columns; x += columns * Trees * dice.Between(0.02f, 0.1f))
        {
            // Firs grow in groups, about half as wide as they are high.
            if (noise.At(new Vector3(x * 9 / columns, 4, 0)) < -0.15f) continue;
            float height = Trees * dice.Between(0.45f, 1f), half = height * columns * 0.0325f;
            for (int i = Math.Max(0, (int)(x - half)); i < Math.Min(columns, x + half); i++)
                tops[i] = MathF.Max(tops[i], line[(int)x] - 0.02f + (height * (1 - (MathF.Abs(i - x) / half))));
        }

        var texture = new Texture2D(Width, Height, mips: true, isData: true) { Wrap = TextureWrap.Clamp, IsReadable = false };
        var pixels = new Color32[Width * Height];
        for (int i = 0; i < pixels.Length; i++)
        {
            int x = i % Width * Fine, y = i / Width;
            pixels[i] = (Color32)Color.White.WithAlpha(tops[x..(x + Fine)].Average(top => Math.Clamp((top * Height) - y, 0, 1)));
        }

        texture.SetPixels(pixels);
        return texture;
    }
}
