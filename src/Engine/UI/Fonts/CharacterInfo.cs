namespace Engine.UI.Fonts;

/// <summary>The metrics of a glyph at one size, in pixels relative to the pen position, and its texture coordinates in the atlas.</summary>
[Exposed]
public readonly struct CharacterInfo
{
    internal CharacterInfo(in GlyphImage image, float advance)
    {
        MinX = image.Left;
        MaxX = image.Left + image.Width;
        MaxY = image.Top;
        MinY = image.Top - image.Height;
        Advance = advance;
        (Uv, UvSize) = (new Vector2(image.U, image.V), new Vector2(image.UWidth, image.VHeight));
    }

    [Exposed] public float MinX { get; }

    [Exposed] public float MaxX { get; }

    [Exposed] public float MinY { get; }

    [Exposed] public float MaxY { get; }

    /// <summary>The distance to the pen position of the next glyph, in pixels.</summary>
    [Exposed] public float Advance { get; }

    [Exposed] public float GlyphHeight => MaxY - MinY;

    [Exposed] public Vector2 UvBottomLeft => Uv;

    [Exposed] public Vector2 UvTopLeft => Uv with { Y = Uv.Y + UvSize.Y };

    [Exposed] public Vector2 UvTopRight => Uv + UvSize;

    [Exposed] public Vector2 UvBottomRight => Uv with { X = Uv.X + UvSize.X };

    private Vector2 Uv { get; }

    private Vector2 UvSize { get; }
}
