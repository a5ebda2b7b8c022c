using Engine.Graphics;

namespace KX.Game;

/// <summary>A smaller panel that can be open in front of one with a reflecting floor, and shows that one's image as its background.</summary>
internal static class SecondPanel
{
    public static bool IsShown { get; set; }

    /// <summary>The image of the panel behind.</summary>
    public static Texture? Background { get; set; }
}
