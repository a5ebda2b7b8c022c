using Engine.Graphics;

namespace KX.Game;

/// <summary>State of a model panel that is smaller than the screen, and can show the image of the panel behind it as its background.</summary>
internal static class SecondPanel
{
    public static bool IsShown { get; set; }

    /// <summary>The image of the panel behind the second panel; null before it is drawn.</summary>
    public static Texture? Background { get; set; }
}
