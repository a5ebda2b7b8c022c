/*
 * Draws a white rounded rectangle over the whole bitmap and converts the result to a texture. The
 * corner radius is half the height, so at 160 by 12 the ends are half circles of radius 6.
 */
using Engine.Graphics;
using SkiaSharp;

namespace Recipes.Pictures;

/// <summary>A white bar with round ends, for the bars of name plates.</summary>
public sealed class Pill : Recipe<Texture2D>
{
    public int Width = 160;
    public int Height = 12;

    protected override Texture2D Build(RecipeContext context)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        using (var canvas = new SKCanvas(bitmap))
        using (var white = new SKPaint { IsAntialias = true, Color = SKColors.White })
            canvas.DrawRoundRect(0, 0, Width, Height, Height / 2f, Height / 2f, white);
        return bitmap.ToTexture();
    }
}
