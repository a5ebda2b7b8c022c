using Engine.Graphics;

namespace KX.Game;

/// <summary>The smaller panel that may stand over one with a mirroring floor, and shows that one behind it.</summary>
internal static class SecondPanel
{
    public static bool IsShown { get; set; }

    /// <summary>The picture of the panel behind.</summary>
    public static Texture? Background { get; set; }
}
