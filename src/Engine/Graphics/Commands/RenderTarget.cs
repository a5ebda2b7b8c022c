namespace Engine.Graphics;

/// <summary>A texture in a command: the texture itself, the name of a temporary target or shader global, or the camera's output.</summary>
public readonly record struct RenderTarget
{
    private RenderTarget(Texture? texture, PropertyId id)
    {
        Texture = texture;
        Id = id;
    }

    /// <summary>The camera's output: its target texture, or the window.</summary>
    public static readonly RenderTarget Camera = new(null, new PropertyId(-1));

    /// <summary>No texture: to remove a shader global, or to draw without a colour or depth target.</summary>
    public static readonly RenderTarget None;

    public Texture? Texture { get; }

    /// <summary>The name of a temporary target, or of a texture in the shader globals.</summary>
    public PropertyId Id { get; }

    public bool IsNone => !Texture && Id.Value == 0;

    public static implicit operator RenderTarget(Texture? texture) => new(texture, default);

    public static implicit operator RenderTarget(PropertyId id) => new(null, id);

    public static implicit operator RenderTarget(string name) => new(null, name);
}

/// <summary>Whether a target keeps its previous content when it is bound.</summary>
public enum LoadAction
{
    /// <summary>The target keeps its previous content.</summary>
    Load,

    /// <summary>The target's initial content is undefined. For targets that are cleared or drawn completely.</summary>
    DontCare,
}

/// <summary>Whether a target keeps its content when the next target is bound.</summary>
public enum StoreAction
{
    Store,

    /// <summary>The target's content is discarded when the next target is bound.</summary>
    DontCare,
}
