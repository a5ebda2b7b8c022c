namespace Engine.Graphics;

/// <summary>A part of a texture that is shown as a picture of its own.</summary>
[Exposed]
public sealed class Sprite : EngineObject
{
    /// <param name="part">In pixels from the bottom left of the texture; all of it when left out.</param>
    public Sprite(Texture texture, Rect? part = null, Vector2? pivot = null, float pixelsPerUnit = 100, Vector4 border = default)
    {
        Texture = texture;
        Part = part ?? new Rect(0, 0, texture.Width, texture.Height);
        Pivot = pivot ?? new Vector2(0.5f);
        PixelsPerUnit = pixelsPerUnit;
        Border = border;
    }

    [Exposed] public Texture Texture { get; }

    /// <summary>In pixels of the texture.</summary>
    [Exposed] public Rect Part { get; }

    /// <summary>The point of the picture, 0 to 1, that stands where the object is.</summary>
    [Exposed] public Vector2 Pivot { get; }

    [Exposed] public float PixelsPerUnit { get; }

    /// <summary>Pixels at the left, bottom, right and top that keep their size when the picture is stretched.</summary>
    [Exposed] public Vector4 Border { get; }

    /// <summary>The part in texture coordinates.</summary>
    public Rect Uv => new(Part.X / Texture.Width, Part.Y / Texture.Height, Part.Width / Texture.Width, Part.Height / Texture.Height);
}
