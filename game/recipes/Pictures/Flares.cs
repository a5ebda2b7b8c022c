using Engine.Graphics;

namespace Recipes.Pictures;

/// <summary>The sprites of lens flares, two by two on one texture: a glow, a star of rays, a hexagon, and a ring in the colours of the rainbow.</summary>
public sealed class Flares : Recipe<Texture2D>
{
    public int Size = 256;

    private static readonly Func<Vector2, Color>[] pictures = [Glow, Rays, Hexagon, Ring];

    protected override Texture2D Build(RecipeContext context)
    {
        var texture = new Texture2D(Size, Size, mips: true) { Wrap = TextureWrap.Clamp, IsReadable = false };
        var pixels = new Color32[Size * Size];
        int cell = Size / 2;
        for (int i = 0; i < pixels.Length; i++)
        {
            var (x, y) = (i % Size, i / Size);
            var place = ((new Vector2(x % cell, y % cell) + new Vector2(0.5f)) * (2.1f / cell)) - new Vector2(1.05f);
            pixels[i] = (Color32)pictures[(y / cell * 2) + (x / cell)](place).WithAlpha(1);
        }

        texture.SetPixels(pixels);
        return texture;
    }

    private static Color Grey(float light) => new(light, light, light);

    private static Color Glow(Vector2 place) => Grey(MathF.Pow(MathF.Max(0, 1 - place.Length()), 2.4f));

    private static Color Rays(Vector2 place)
    {
        float away = place.Length(), angle = MathF.Atan2(place.Y, place.X);
        float ray = MathF.Pow(MathF.Abs(MathF.Cos(angle * 3)), 40) + (0.5f * MathF.Pow(MathF.Abs(MathF.Cos((angle * 4) + 0.7f)), 60));
        return Grey(ray * MathF.Pow(MathF.Max(0, 1 - away), 1.6f));
    }

    /// <summary>Returns the colour of the hexagon, the shape of a lens aperture, at a position from -1 to 1.</summary>
    private static Color Hexagon(Vector2 place)
    {
        float edge = 0;
        for (int i = 0; i < 3; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 3);
            edge = MathF.Max(edge, MathF.Abs((place.X * cos) + (place.Y * sin)));
        }

        return Grey(Mathx.SmoothStep((0.86f - edge) * 14) * (0.35f + (0.65f * edge * edge)));
    }

    private static Color Ring(Vector2 place)
    {
        float away = place.Length();
        return new Color(At(0.9f), At(0.84f), At(0.78f));

        float At(float radius) => MathF.Max(0, 1 - (MathF.Abs(away - radius) * 12));
    }
}
