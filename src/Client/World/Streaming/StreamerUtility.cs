namespace DynamicScene;

/// <summary>Computes ids for the grid cells of a split level.</summary>
public static class StreamerUtility
{
    /// <summary>Returns the id of the sub-scene in a grid cell. Levels are one cell high, so y is ignored.</summary>
    public static int GetPosID(int x, int y, int z) => (x << 12) | (z & 0xFFF);
}
