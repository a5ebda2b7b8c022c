using Engine.Graphics;

namespace Recipes.Pictures;

/// <summary>A wooded hill before the sky, as one shape: white, and clear above.</summary>
public sealed class HillLine : Recipe<Texture2D>
{
    public int Width = 1024;
    public int Height = 256;
    public int Seed = 1;

    /// <summary>How high the trees are, as a share of the picture.</summary>
    public float Trees = 0.16f;

    protected override Texture2D Build(RecipeContext context)
    {
        var noise = new Noise(Seed);
        var dice = new Dice(Seed);
        float[] line = [.. Enumerable.Range(0, Width).Select(x => 0.52f + (0.42f * noise.Fractal(new Vector3(x * 3.2f / Width, 0.5f, 0), 3)))];
        float[] tops = [.. line];
        for (float x = 0; x < Width; x += Width * Trees * dice.Between(0.02f, 0.1f))
        {
            // Firs stand in groups, and are as wide at their foot as a third of their height.
            if (noise.At(new Vector3(x * 9 / Width, 4, 0)) < -0.15f) continue;
            float height = Trees * dice.Between(0.45f, 1f), half = height * Height * 0.13f;
            for (int i = Math.Max(0, (int)(x - half)); i < Math.Min(Width, x + half); i++)
                tops[i] = MathF.Max(tops[i], line[(int)x] - 0.02f + (height * (1 - (MathF.Abs(i - x) / half))));
        }

        var texture = new Texture2D(Width, Height, mips: true, isData: true) { Wrap = TextureWrap.Clamp };
        var pixels = new Color32[Width * Height];
        for (int i = 0; i < pixels.Length; i++) pixels[i] = (Color32)Color.White.WithAlpha(Math.Clamp((tops[i % Width] * Height) - (i / Width), 0, 1));
        texture.SetPixels(pixels);
        return texture;
    }
}
