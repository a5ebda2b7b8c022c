namespace Engine.Graphics;

/// <summary>Names what a command draws into or reads: a texture, a temporary target by its name, or the camera's own output.</summary>
public readonly record struct RenderTarget
{
    private RenderTarget(Texture? texture, PropertyId id)
    {
        Texture = texture;
        Id = id;
    }

    /// <summary>Where the camera shows its picture: its target texture, or the window.</summary>
    public static readonly RenderTarget Camera = new(null, new PropertyId(-1));

    /// <summary>Nothing: for drawing colours without depth, or depth without colours.</summary>
    public static readonly RenderTarget None;

    public Texture? Texture { get; }

    /// <summary>The name of a temporary target, or of a texture among the globals.</summary>
    public PropertyId Id { get; }

    public bool IsNone => !Texture && Id.Value == 0;

    public static implicit operator RenderTarget(Texture? texture) => new(texture, default);

    public static implicit operator RenderTarget(PropertyId id) => new(null, id);

    public static implicit operator RenderTarget(string name) => new(null, name);
}

/// <summary>What a target holds when drawing into it begins.</summary>
public enum LoadAction
{
    /// <summary>What was drawn before.</summary>
    Load,

    /// <summary>Anything: every pixel will be cleared or drawn.</summary>
    DontCare,
}

/// <summary>What becomes of a target when the next one is bound.</summary>
public enum StoreAction
{
    Store,

    /// <summary>Nobody will read it.</summary>
    DontCare,
}
