namespace Engine.UI;

/// <summary>Where something sits in the room it has. Read the number as rows of three.</summary>
[Exposed]
public enum Alignment
{
    UpperLeft = 0,
    UpperCenter = 1,
    UpperRight = 2,
    MiddleLeft = 3,
    MiddleCenter = 4,
    MiddleRight = 5,
    LowerLeft = 6,
    LowerCenter = 7,
    LowerRight = 8,
}

internal static class AlignmentExtensions
{
    /// <summary>How much of the free room lies before the content, from the left and from the top.</summary>
    public static Vector2 FreeShare(this Alignment alignment) => new((int)alignment % 3 * 0.5f, (int)alignment / 3 * 0.5f);
}
