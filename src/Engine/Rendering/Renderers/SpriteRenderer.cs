using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>How a sprite is fitted to <see cref="SpriteRenderer.Size"/>. The values are stored.</summary>
[Exposed]
public enum SpriteDrawMode
{
    /// <summary>Ignores <see cref="SpriteRenderer.Size"/>: the sprite keeps its own size.</summary>
    Simple = 0,

    /// <summary>Stretches the middle and keeps the borders (9-slice).</summary>
    Sliced = 1,

    /// <summary>Repeats the middle and keeps the borders.</summary>
    Tiled = 2,
}

/// <summary>Draws a sprite in the scene.</summary>
[Exposed]
public sealed class SpriteRenderer : Renderer
{
    private readonly Mesh mesh = new() { Name = "Sprite" };
    private Sprite? sprite;
    private Color color = Color.White;
    private SpriteDrawMode drawMode;
    private Vector2 size = Vector2.One;
    private bool flipX;
    private bool flipY;
    private bool stale = true;

    public SpriteRenderer() => ShadowCasting = ShadowCasting.Off;

    [Exposed, Stored]
    public Sprite? Sprite
    {
        get => sprite;
        set
        {
            Set(ref sprite, value);
            RefreshOwnValues();
        }
    }

    [Exposed, Stored]
    public Color Color
    {
        get => color;
        set => Set(ref color, value);
    }

    [Exposed, Stored]
    public SpriteDrawMode DrawMode
    {
        get => drawMode;
        set => Set(ref drawMode, value);
    }

    /// <summary>The width and height in the object's local space, for the sliced and tiled modes.</summary>
    [Exposed, Stored]
    public Vector2 Size
    {
        get => size;
        set => Set(ref size, value);
    }

    [Exposed, Stored]
    public bool FlipX
    {
        get => flipX;
        set => Set(ref flipX, value);
    }

    [Exposed, Stored]
    public bool FlipY
    {
        get => flipY;
        set => Set(ref flipY, value);
    }

    protected internal override Mesh? DrawnMesh
    {
        get
        {
            if (!sprite) return null;
            if (stale) SpriteMesh.Build(mesh, sprite!, this);
            stale = false;
            return mesh;
        }
    }

    protected internal override Material DefaultMaterial => BuiltInMaterials.Sprite;

    private protected override void AddOwnValues(MaterialBlock block) => block.SetTexture(BuiltInIds.MainTexture, sprite.OrNull()?.Texture);

    protected override void Release()
    {
        base.Release();
        DestroyNow(mesh);
    }

    private void Set<T>(ref T field, T value)
    {
        stale = true;
        Change(ref field, value);
    }
}
