namespace KX;

/// <summary>The ground of a map as stored heights. It knows nothing of scenes, so anybody may ask it, on any thread and as often as he likes.</summary>
/// <param name="heights">A metre apart from the origin of the world on, row by row along x.</param>
internal sealed class GroundHeights(MapHeightInfo[] heights)
{
    /// <summary>So many points lie along each edge.</summary>
    public const int Size = 257;

    /// <summary>Feet stand this much above the ground, or they would sink into its unevenness.</summary>
    private const float Above = 0.01f;

    /// <summary>The height of the ground at a place.</summary>
    /// <param name="beyond">The answer outside the map.</param>
    public float At(float x, float z, float beyond)
    {
        var (column, row) = ((int)MathF.Floor(x), (int)MathF.Floor(z));
        if ((uint)column >= Size || (uint)row >= Size) return beyond;

        var corner = heights.AsSpan((row * Size) + column);
        if (column + 1 == Size || row + 1 == Size) return corner[0].height;
        var (right, up) = (x - column, z - row);
        float left = Mathx.Lerp(corner[0].height, corner[Size].height, up);
        return Mathx.Lerp(left, Mathx.Lerp(corner[1].height, corner[Size + 1].height, up), right) + Above;
    }
}
