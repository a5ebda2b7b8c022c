using Engine.Graphics;

namespace KX.Game;

/// <summary>A smaller panel with a model, open in front of one with a reflecting floor. It shows the image of that panel as its background.</summary>
internal static class SecondPanel
{
    public static bool IsShown { get; set; }

    /// <summary>The image of the panel behind; null before it is drawn.</summary>
    public static Texture? Background { get; set; }
}
