namespace Engine.Graphics;

/// <summary>A region of a texture, for images of the interface and for sprite renderers.</summary>
[Exposed]
public sealed class Sprite : EngineObject
{
    /// <summary>Creates a sprite that shows a region of a texture.</summary>
    /// <param name="area">The region in pixels, from the lower left corner of the texture.</param>
    /// <param name="pivot">The point of the sprite that lies at the object's position, as fractions of the size.</param>
    /// <param name="border">The edges that keep their width when the sprite is stretched (nine-slice), in pixels: left, bottom, right, top.</param>
    public Sprite(Texture texture, Rect area, Vector2 pivot, float pixelsPerUnit = 100, Vector4 border = default)
    {
        Texture = texture;
        Area = area;
        Pivot = pivot;
        PixelsPerUnit = pixelsPerUnit;
        Border = border;
        Name = texture.Name;
    }

    [Exposed] public Texture Texture { get; }

    public Rect Area { get; }

    public Vector2 Pivot { get; }

    public float PixelsPerUnit { get; }

    public Vector4 Border { get; }

    /// <summary>The region of the texture that the sprite shows, in texture coordinates from 0 to 1.</summary>
    public Rect UvArea => new(Area.X / Texture.Width, Area.Y / Texture.Height, Area.Width / Texture.Width, Area.Height / Texture.Height);
}
