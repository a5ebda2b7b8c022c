using Engine.Graphics;
using SkiaSharp;

namespace Recipes.Pictures;

/// <summary>An icon of the user interface: an ivory shape with one tint, drawn with SVG paths on a square of 64 units.</summary>
public sealed class Icon : Recipe<Texture2D>
{
    private const float Square = 64;

    private static readonly SKColor ivory = new(0xF6, 0xEC, 0xDB), shade = new(0xD9, 0xC4, 0xA4);

    /// <summary>SVG paths that are filled with ivory. Areas that overlap are left open (even-odd rule).</summary>
    public string Shape = "";

    /// <summary>SVG paths that are drawn as ivory lines.</summary>
    public string Lines = "";

    /// <summary>SVG paths that are filled with the icon's <see cref="Tint"/>.</summary>
    public string Light = "";

    public string LightLines = "";

    public float Width = 4.5f;
    public Color Tint = Color.White;

    /// <summary>Whether to draw only <see cref="Shape"/> and <see cref="Lines"/>, in plain white without shading: for masks.</summary>
    public bool Plain;

    public int Size = 128;

    protected override Texture2D Build(RecipeContext context)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(Size, Size, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        using (var canvas = new SKCanvas(bitmap))
        {
            canvas.Scale(Size / Square);
            if (Plain) Draw(canvas, SKColors.White, Shape, Lines);
            else Paint(canvas);
        }

        return bitmap.ToTexture();
    }

    private void Paint(SKCanvas canvas)
    {
        var tint = Tint.ToInk();
        var middle = new SKPoint(Square / 2, Square / 2);
        using var glow = new SKPaint { Shader = SKShader.CreateRadialGradient(middle, Square / 2, [tint.WithAlpha(84), tint.WithAlpha(0)], SKShaderTileMode.Clamp) };
        canvas.DrawRect(0, 0, Square, Square, glow);

        using var dark = new SKPaint { ImageFilter = SKImageFilter.CreateDropShadow(0, 1, 1.6f, 1.6f, new SKColor(0x1B, 0x19, 0x1A, 200)) };
        canvas.SaveLayer(dark);
        using var fall = SKShader.CreateLinearGradient(new SKPoint(0, 8), new SKPoint(0, 56), [ivory, shade], SKShaderTileMode.Clamp);
        Draw(canvas, ivory, Shape, Lines, fall);
        canvas.Restore();

        using var halo = new SKPaint { ImageFilter = SKImageFilter.CreateDropShadow(0, 0, 2.4f, 2.4f, tint) };
        canvas.SaveLayer(halo);
        Draw(canvas, tint, Light, LightLines);
        canvas.Restore();
    }

    private void Draw(SKCanvas canvas, SKColor color, string filled, string lines, SKShader? shader = null)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = color, Shader = shader, StrokeWidth = Width, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };
        using var fill = Drawings.ParsePath(filled);
        fill.FillType = SKPathFillType.EvenOdd;
        canvas.DrawPath(fill, paint);
        paint.Style = SKPaintStyle.Stroke;
        using var stroke = Drawings.ParsePath(lines);
        canvas.DrawPath(stroke, paint);
    }
}
