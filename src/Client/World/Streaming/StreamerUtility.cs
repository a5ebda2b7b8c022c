namespace DynamicScene;

/// <summary>Numbers the cells into which levels are split.</summary>
public static class StreamerUtility
{
    /// <summary>The id of a sub-scene by its cell. Levels are one cell high, so the height doesn't count.</summary>
    public static int GetPosID(int x, int y, int z) => (x << 12) | (z & 0xFFF);
}
