using Engine.Graphics;
using Engine.UI.Layout;

namespace Engine.UI;

/// <summary>Shows a sprite or a plain colour.</summary>
[Exposed]
public class Image : Graphic, ILayoutElement
{
    [Exposed, Stored]
    public Sprite? Sprite
    {
        get;
        set
        {
            if (Change(ref field, value)) MarkLayoutDirty();
        }
    }

    [Exposed, Stored] public ImageType Type { get; set => Change(ref field, value); }

    [Exposed, Stored] public FillMethod FillMethod { get; set => Change(ref field, value); } = FillMethod.Radial360;

    /// <summary>The visible fraction of a <see cref="ImageType.Filled"/> image, 0 to 1.</summary>
    [Exposed, Stored] public float FillAmount { get; set => Change(ref field, Math.Clamp(value, 0, 1)); } = 1;

    /// <summary>Where filling begins. Horizontal: 0 left, 1 right; vertical: 0 bottom, 1 top; radial: 0 bottom, 1 right, 2 top, 3 left.</summary>
    [Exposed, Stored] public int FillOrigin { get; set => Change(ref field, value); }

    [Exposed, Stored] public bool FillClockwise { get; set => Change(ref field, value); } = true;

    /// <summary>Whether the sprite keeps its aspect ratio, centred in the rectangle, instead of being stretched.</summary>
    [Exposed, Stored] public bool PreserveAspect { get; set => Change(ref field, value); }

    public override Texture? MainTexture => Sprite.OrNull()?.Texture;

    public int LayoutPriority => 0;

    /// <summary>Sets the size of the element to that of its sprite, with one unit per pixel.</summary>
    [Exposed]
    public void SetNativeSize()
    {
        if (Sprite.OrNull() is { } shown) RectTransform.SetSize(shown.Area.Size);
    }

    public LayoutSizes GetLayoutSizes(int axis)
    {
        if (Sprite.OrNull() is not { } shown) return new LayoutSizes(0, 0, -1);
        return new LayoutSizes(0, Type == ImageType.Sliced ? shown.Border[axis] + shown.Border[axis + 2] : shown.Area.Size[axis], -1);
    }

    protected override void BuildMesh(UIMesh mesh)
    {
        var shown = Sprite.OrNull();
        var place = PreserveAspect && shown is not null ? FitAspect(RectTransform.Rect, shown.Area.Size) : RectTransform.Rect;
        var uv = shown?.UvArea ?? new Rect(0, 0, 1, 1);
        var color = (Color32)Color;
        switch (Type)
        {
            case ImageType.Sliced when shown is not null && shown.Border != default:
                ImageMesh.AddSliced(mesh, place, shown, color);
                break;
            case ImageType.Tiled when shown is not null:
                ImageMesh.AddTiled(mesh, place, shown, color);
                break;
            case ImageType.Filled:
                ImageMesh.AddFilled(mesh, place, uv, color, FillMethod, FillAmount, FillOrigin, FillClockwise);
                break;
            default:
                mesh.AddQuad(place, uv, color);
                break;
        }
    }

    private static Rect FitAspect(Rect room, Vector2 spriteSize)
    {
        float scale = MathF.Min(room.Width / spriteSize.X, room.Height / spriteSize.Y);
        var size = spriteSize * scale;
        return Rect.FromMinMax(room.Center - (size / 2), room.Center + (size / 2));
    }
}

/// <summary>How an image fills its rectangle. The values are stored.</summary>
[Exposed]
public enum ImageType
{
    /// <summary>The sprite is stretched.</summary>
    Simple = 0,

    /// <summary>The borders of the sprite keep their size (9-slice).</summary>
    Sliced = 1,

    /// <summary>The sprite is repeated.</summary>
    Tiled = 2,

    /// <summary>Only a part of the sprite is shown, for example for the remaining cooldown.</summary>
    Filled = 3,
}

/// <summary>The direction in which a filled image grows. The values are stored.</summary>
[Exposed]
public enum FillMethod
{
    Horizontal = 0,
    Vertical = 1,
    Radial360 = 4,
}
