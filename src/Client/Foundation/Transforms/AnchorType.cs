namespace KX.Game;

/// <summary>The edge or corner of its parent to which a rectangle is anchored. Scripts and their tables use the numbers.</summary>
[Exposed]
public enum AnchorType
{
    /// <summary>Keeps the current anchors, even if they aren't central.</summary>
    Center = 0,
    Left = 1,
    Top = 2,
    Right = 3,
    Bottom = 4,
    LeftTop = 5,
    RightTop = 6,
    RightBottom = 7,
    LeftBottom = 8,
}
