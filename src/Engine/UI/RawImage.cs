using Engine.Graphics;

namespace Engine.UI;

/// <summary>Shows a texture directly: a loaded image or the output of a camera.</summary>
[Exposed]
public sealed class RawImage : Graphic
{
    [Exposed, Stored]
    public Texture? Texture
    {
        get;
        set
        {
            if (Change(ref field, value)) MarkMaterialDirty();
        }
    }

    /// <summary>The visible part of the texture, in texture coordinates: (0, 0) is the lower left corner, (1, 1) the upper right one.</summary>
    [Exposed, Stored] public Rect UvRect { get; set => Change(ref field, value); } = new(0, 0, 1, 1);

    public override Texture? MainTexture => Texture;

    [Exposed]
    public void SetNativeSize()
    {
        if (Texture.OrNull() is { } shown) RectTransform.SetSize(new Vector2(shown.Width, shown.Height) * UvRect.Size);
    }

    protected override void BuildMesh(UIMesh mesh) => mesh.AddQuad(RectTransform.Rect, UvRect, (Color32)Color);
}
