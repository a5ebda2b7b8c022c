namespace Engine.UI;

/// <summary>The position of content within the available space. The values are stored; they count row by row.</summary>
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
    /// <summary>Returns which fraction of the unused space lies to the left of the content (x), and above it (y).</summary>
    public static Vector2 GetLeadingFraction(this Alignment alignment) => new((int)alignment % 3 * 0.5f, (int)alignment / 3 * 0.5f);
}
