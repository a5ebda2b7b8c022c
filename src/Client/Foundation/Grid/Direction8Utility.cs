namespace Framework;

/// <summary>Converts grid directions to and from offsets, points and angles. An invalid direction is converted to 0.</summary>
public static class Direction8Utility
{
    private static readonly Point2[] offsets =
    [
        new(0, 1), new(1, 1), new(1, 0), new(1, -1), new(0, -1), new(-1, -1), new(-1, 0), new(-1, 1),
    ];

    /// <summary>The directions in the order of their angles: counter-clockwise from the x axis.</summary>
    private static readonly Direction8[] byAngle =
    [
        Direction8.Right, Direction8.RightUp, Direction8.Up, Direction8.LeftUp,
        Direction8.Left, Direction8.LeftDown, Direction8.Down, Direction8.RightDown,
    ];

    public static bool IsDiagonal(Direction8 direction) => !IsDirection(direction) || ((int)direction & 1) != 0;

    public static Direction8 GetOppositeDirection(Direction8 direction) =>
        IsDirection(direction) ? (Direction8)(((int)direction + 4) % 8) : Direction8.Max;

    /// <summary>Returns the direction closest to an offset. A zero offset counts as right.</summary>
    public static Direction8 GetDirectionByOffset(float x, float y) =>
        GetDirectionByAngle((MathF.Atan2(y, x) * Mathx.RadiansToDegrees) + 22.5f);

    public static Point2 GetDirectionOffset(Direction8 direction) => IsDirection(direction) ? offsets[(int)direction] : default;

    /// <summary>Returns the corner or edge centre of the unit cell, from (0, 0) to (1, 1), that lies in a direction: (0.5, 1) is up.</summary>
    public static Vector2 GetPointByDirection(Direction8 dir)
    {
        if (!IsDirection(dir)) return Vector2.Zero;
        var offset = offsets[(int)dir];
        return new Vector2((offset.X + 1) / 2f, (offset.Y + 1) / 2f);
    }

    /// <summary>Returns the direction at an angle in degrees, counter-clockwise from the x axis: 45 to 90 is right-up, 90 to 135 is up.</summary>
    public static Direction8 GetDirectionByAngle(float angle) => byAngle[(int)(Mathx.Repeat(angle, 360) / 45) % 8];

    /// <summary>Returns the angle in degrees, clockwise from up (90 is right). Not the inverse of <see cref="GetDirectionByAngle"/>.</summary>
    public static float GetAngleByDirection(Direction8 dir) => IsDirection(dir) ? (int)dir * 45 : 0;

    private static bool IsDirection(Direction8 direction) => direction is >= Direction8.Up and < Direction8.Max;
}
