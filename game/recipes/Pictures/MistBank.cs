using Engine.Graphics;

namespace Recipes.Pictures;

/// <summary>A bank of mist that thins out upwards. Its left and right edges match, so that copies side by side can drift.</summary>
public sealed class MistBank : Recipe<Texture2D>
{
    public int Seed = 3;

    protected override Texture2D Build(RecipeContext context)
    {
        const int width = 512, height = 128;
        var noise = new Noise(Seed);
        var texture = new Texture2D(width, height, isData: true) { Wrap = TextureWrap.Clamp, IsReadable = false };
        var pixels = new Color32[width * height];
        for (int i = 0; i < pixels.Length; i++)
        {
            // The noise is sampled on a circle, so that both ends match.
            var (sin, cos) = MathF.SinCos(i % width * MathF.Tau / width);
            float up = (i / width + 0.5f) / height;
            float crest = 0.62f + (0.5f * noise.Fractal(new Vector3(cos * 1.1f, sin * 1.1f, 0), 3));
            float wisps = 0.75f + (0.5f * noise.Fractal(new Vector3(cos * 2.2f, sin * 2.2f, up * 5), 4));
            float density = Mathx.SmoothStep((crest - up) * 1.7f) * wisps;
            pixels[i] = new Color32(255, 255, 255, (byte)(255 * Math.Clamp(density, 0, 1)));
        }

        texture.SetPixels(pixels);
        return texture;
    }
}
