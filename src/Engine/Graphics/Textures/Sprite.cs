namespace Engine.Graphics;

/// <summary>A part of a texture that is shown flat: an icon, a frame, a picture.</summary>
[Exposed]
public sealed class Sprite : EngineObject
{
    /// <param name="area">The part of the texture, in pixels from its lower left corner.</param>
    /// <param name="pivot">The point that lies on the object's place, as shares of the size.</param>
    /// <param name="border">The width of the edges that keep their size when the sprite is stretched: left, bottom, right, top.</param>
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

    /// <summary>The part of the texture, as shares of its size.</summary>
    public Rect UvArea => new(Area.X / Texture.Width, Area.Y / Texture.Height, Area.Width / Texture.Width, Area.Height / Texture.Height);
}
