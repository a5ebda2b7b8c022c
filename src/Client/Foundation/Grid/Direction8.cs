namespace Framework;

/// <summary>The eight directions on a grid, clockwise. Up is along the positive y axis; <see cref="Max"/> is no direction.</summary>
public enum Direction8
{
    Up = 0,
    RightUp = 1,
    Right = 2,
    RightDown = 3,
    Down = 4,
    LeftDown = 5,
    Left = 6,
    LeftUp = 7,
    Max = 8,
}
