using Engine.Graphics;
using SkiaSharp;

namespace Recipes.Pictures;

/// <summary>An animated emoji for chat messages, drawn with SVG paths on a square of 64 pixels. Its frames lie side by side.</summary>
public sealed class Emoji : Recipe<Texture2D>
{
    private const int Size = 64;

    private static readonly SKColor dark = new(0x3B, 0x24, 0x12), ivory = new(0xF6, 0xEC, 0xDB);

    /// <summary>The SVG path of the emoji's main shape; a round face by default.</summary>
    public string Shape = "M32 6A26 26 0 1 0 32.01 6Z";

    public Color Tint = new(1, 0.8f, 0.42f);

    /// <summary>SVG paths of dark lines: eyes and mouth.</summary>
    public string Lines = "";

    /// <summary>Paths that replace <see cref="Lines"/> in the frame in which it blinks; empty if it doesn't blink.</summary>
    public string Blink = "";

    /// <summary>Paths that are filled with the dark colour, such as an open mouth.</summary>
    public string Dark = "";

    /// <summary>Paths on top that are filled with a colour of their own, <see cref="ExtraTint"/>: tears, hearts.</summary>
    public string Extra = "";

    public Color ExtraTint = Color.White;

    /// <summary>Amplitudes of the animation: height of the hop in pixels, tilt in degrees, and change of size as a fraction.</summary>
    public float Hop, Lean, Swell;

    public int Moments = 8;

    protected override Texture2D Build(RecipeContext context)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(Size * Moments, Size, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        using (var canvas = new SKCanvas(bitmap))
            for (int i = 0; i < Moments; i++) Draw(canvas, i);

        return bitmap.ToTexture();
    }

    private void Draw(SKCanvas canvas, int moment)
    {
        float time = (float)moment / Moments, swing = MathF.Sin(time * MathF.Tau), middle = Size / 2f;
        canvas.Save();
        canvas.Translate(moment * Size, -Hop * MathF.Abs(MathF.Sin(time * MathF.PI)));
        canvas.RotateDegrees(Lean * swing, middle, Size);
        canvas.Scale(1 + (Swell * swing), 1 + (Swell * swing), middle, middle);

        var tint = Tint.ToInk();
        using var body = Drawings.ParsePath(Shape);
        using var light = new SKPaint { IsAntialias = true, Shader = SKShader.CreateRadialGradient(new SKPoint(24, 18), 48, [Blend(tint, ivory, 0.45f), tint, Blend(tint, dark, 0.3f)], [0, 0.5f, 1], SKShaderTileMode.Clamp) };
        using var rim = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 2, Color = Blend(tint, dark, 0.5f) };
        canvas.DrawPath(body, light);
        canvas.DrawPath(body, rim);

        using var ink = new SKPaint { IsAntialias = true, Color = dark, StrokeWidth = 4.5f, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };
        Draw(canvas, Dark, ink);
        ink.Style = SKPaintStyle.Stroke;
        Draw(canvas, Blink.Length > 0 && moment == Moments - 2 ? Blink : Lines, ink);
        using var colour = new SKPaint { IsAntialias = true, Color = ExtraTint.ToInk() };
        Draw(canvas, Extra, colour);
        canvas.Restore();
    }

    private static void Draw(SKCanvas canvas, string path, SKPaint paint)
    {
        using var shape = Drawings.ParsePath(path);
        canvas.DrawPath(shape, paint);
    }

    private static SKColor Blend(SKColor from, SKColor to, float share) =>
        new((byte)(from.Red + ((to.Red - from.Red) * share)), (byte)(from.Green + ((to.Green - from.Green) * share)), (byte)(from.Blue + ((to.Blue - from.Blue) * share)));
}
