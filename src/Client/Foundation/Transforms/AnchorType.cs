namespace KX.Game;

/// <summary>The anchor of a rectangle within its parent. The numbers are stored and sent.</summary>
[Exposed]
public enum AnchorType
{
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
