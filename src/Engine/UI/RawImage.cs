using Engine.Graphics;

namespace Engine.UI;

/// <summary>Shows a texture as it is: a loaded picture, or what a camera draws.</summary>
[Exposed]
public sealed class RawImage : Graphic
{
    private Texture? texture;
    private Rect uvRect = new(0, 0, 1, 1);

    [Exposed, Stored]
    public Texture? Texture
    {
        get => texture;
        set
        {
            if (texture == value) return;
            texture = value;
            MarkMaterialDirty();
        }
    }

    /// <summary>The part of the texture that is shown.</summary>
    [Exposed, Stored]
    public Rect UvRect
    {
        get => uvRect;
        set
        {
            if (uvRect == value) return;
            uvRect = value;
            MarkMeshDirty();
        }
    }

    public override Texture? MainTexture => Texture;

    [Exposed]
    public void SetNativeSize()
    {
        if (Texture.OrNull() is { } shown) RectTransform.SetSize(new Vector2(shown.Width, shown.Height) * UvRect.Size);
    }

    protected override void BuildMesh(UIMesh mesh) => mesh.AddQuad(RectTransform.Rect, UvRect, (Color32)Color);
}
