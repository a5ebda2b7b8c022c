/*
 * Computes each pixel from three wavy strands whose brightness adds up, then fades the sum towards
 * the upper and lower edges.
 */
using Engine.Graphics;

namespace Recipes.Pictures;

/// <summary>Strands of light, a texture for ribbons. Tileable along x; red is the bright core, as on the <see cref="GlowSheet"/>.</summary>
public sealed class Flow : Recipe<Texture2D>
{
    private const int Width = 128;
    private const int Height = 32;

    protected override Texture2D Build(RecipeContext context)
    {
        var texture = new Texture2D(Width, Height, mips: true, isData: true) { IsReadable = false };
        var pixels = new Color32[Width * Height];
        for (int i = 0; i < pixels.Length; i++)
        {
            float angle = i % Width * (MathF.Tau / Width), across = (((i / Width) + 0.5f) / Height * 2) - 1;
            float light = 0;
            for (int strand = 0; strand < 3; strand++)
            {
                // The angle makes one turn over the width and is multiplied by whole numbers only,
                // here and below; a fraction would leave a seam.
                float middle = 0.5f * MathF.Sin((angle * (1 + (strand % 2))) + (strand * 2.1f));
                float strength = 0.65f + (0.35f * MathF.Sin((angle * (strand + 1)) + strand));
                light += strength * MathF.Exp(-MathF.Pow((across - middle) * 5, 2));
            }

            light = (light + 0.25f) * Mathx.SmoothStep((1 - MathF.Abs(across)) * 3);
            // The core starts at a light of 0.7 and is full at 1.2, while the opacity is already
            // full at 1.
            pixels[i] = (Color32)new Color(Math.Clamp((light - 0.7f) * 2, 0, 1), 1, 1, Math.Clamp(light, 0, 1));
        }

        texture.SetPixels(pixels);
        return texture;
    }
}
