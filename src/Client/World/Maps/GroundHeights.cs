namespace KX;

/// <summary>The stored ground heights of a map. Fast and independent of the scene: can be read on any thread.</summary>
/// <param name="heights">The heights 1 metre apart, starting at the origin of the world: the one at (x, z) has the index z * 257 + x.</param>
internal sealed class GroundHeights(MapHeightInfo[] heights)
{
    /// <summary>The number of stored heights along each edge of the map.</summary>
    public const int Size = 257;

    /// <summary>Added to interpolated heights, in metres: without it, feet would sink into uneven ground.</summary>
    private const float Above = 0.01f;

    /// <summary>Returns the ground height at a position.</summary>
    /// <param name="outside">The result outside the map.</param>
    public float At(float x, float z, float outside)
    {
        var (column, row) = ((int)MathF.Floor(x), (int)MathF.Floor(z));
        if ((uint)column >= Size || (uint)row >= Size) return outside;

        var corner = heights.AsSpan((row * Size) + column);
        if (column + 1 == Size || row + 1 == Size) return corner[0].height;
        var (right, up) = (x - column, z - row);
        float left = Mathx.Lerp(corner[0].height, corner[Size].height, up);
        return Mathx.Lerp(left, Mathx.Lerp(corner[1].height, corner[Size + 1].height, up), right) + Above;
    }
}
