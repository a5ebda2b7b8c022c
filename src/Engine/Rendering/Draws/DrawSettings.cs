using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>The drawing order of objects with the same sorting layer, sorting order and render queue.</summary>
public enum DrawOrder
{
    /// <summary>The order with the fewest state changes.</summary>
    Any,

    /// <summary>Large objects first, roughly from near to far, so that fewer hidden pixels are shaded. Equal objects stay in one batch.</summary>
    FrontToBack,

    /// <summary>Farthest first, as transparent objects need it.</summary>
    BackToFront,
}

/// <summary>Which of the visible objects are drawn, and how.</summary>
/// <param name="Tags">The shader passes to draw. Objects without any of them are left out.</param>
public record struct DrawSettings(PassTags Tags, DrawOrder Order)
{
    /// <summary>The last render queue of opaque objects. Transparent ones follow.</summary>
    public const int LastSolidQueue = 2500;

    public int FirstQueue { get; set; }

    public int LastQueue { get; set; } = 5000;

    public LayerMask Layers { get; set; } = LayerMask.All;

    /// <summary>Whether to choose the lights besides the sun for each object before drawing. Passes without lighting don't need them.</summary>
    public bool WithLights { get; set; }
}
