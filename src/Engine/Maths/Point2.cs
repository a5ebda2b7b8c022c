namespace Engine.Maths;

/// <summary>A position or a size on a grid, in whole numbers: x to the right, y up.</summary>
[Exposed]
public record struct Point2(int X, int Y)
{
    public static Point2 operator +(Point2 a, Point2 b) => new(a.X + b.X, a.Y + b.Y);

    public static Point2 operator -(Point2 a, Point2 b) => new(a.X - b.X, a.Y - b.Y);
}
