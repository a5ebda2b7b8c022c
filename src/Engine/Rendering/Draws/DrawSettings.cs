using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Which of two things is drawn first, when neither sorting layer, sorting order nor render queue decides.</summary>
public enum DrawOrder
{
    /// <summary>What costs least.</summary>
    Any,

    /// <summary>The nearer, so that it hides pixels before they are drawn; equal things stay together.</summary>
    FrontToBack,

    /// <summary>The farther, as see-through things need it.</summary>
    BackToFront,
}

/// <summary>What is drawn of all that a camera sees, and how.</summary>
/// <param name="Tags">The passes that draw; what has none of them is left out.</param>
public record struct DrawSettings(PassTags Tags, DrawOrder Order)
{
    /// <summary>The last queue of solid things; see-through ones come after it.</summary>
    public const int LastSolidQueue = 2500;

    public int FirstQueue { get; set; }

    public int LastQueue { get; set; } = 5000;

    public LayerMask Layers { get; set; } = LayerMask.All;

    /// <summary>Tells each object the lamps near it.</summary>
    public bool WithLights { get; set; }
}
