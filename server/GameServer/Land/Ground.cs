using System.Runtime.InteropServices;

namespace GameServer.Land;

/// <summary>The terrain for creatures, as a square grid: one cell for each metre, either with a height or not walkable.</summary>
internal sealed class Ground
{
    /// <summary>
    /// The heights in metres, row by row along x, from the origin on. NaN where the ground isn't walkable. Empty for <see cref="Level"/>.
    /// </summary>
    private readonly float[] heights;
    private readonly int side;

    private Ground(float[] heights) => (this.heights, side) = (heights, (int)MathF.Sqrt(heights.Length));

    /// <summary>A terrain without heights that is walkable everywhere.</summary>
    public static Ground Level { get; } = new([]);

    /// <summary>Loads the terrain: which cells are walkable, and their heights.</summary>
    /// <param name="file">The path of the heights that the packer writes for a scene's "footholds"; an empty text for <see cref="Level"/>.</param>
    public static Ground Load(string file) => file.Length == 0 ? Level : new(MemoryMarshal.Cast<byte, float>(File.ReadAllBytes(file)).ToArray());

    public bool IsWalkable(int x, int z) => side == 0 || ((uint)x < side && (uint)z < side && !float.IsNaN(heights[(z * side) + x]));

    public bool IsWalkable(Vector2 spot) => CellAt(spot) is var (x, z) && IsWalkable(x, z);

    /// <summary>Whether all cells on the straight line between two positions are walkable. The cell at the start isn't checked.</summary>
    public bool IsWalkable(Vector2 from, Vector2 to)
    {
        var offset = to - from;
        var (x, z) = CellAt(from);
        var end = CellAt(to);
        var (stepX, stepZ) = (MathF.Sign(offset.X), MathF.Sign(offset.Y));

        // The fractions of the line at which it leaves the current cell, on either axis.
        float leavesX = stepX == 0 ? float.MaxValue : (x + (stepX / 2f) - from.X) / offset.X;
        float leavesZ = stepZ == 0 ? float.MaxValue : (z + (stepZ / 2f) - from.Y) / offset.Y;
        for (int left = Math.Abs(end.X - x) + Math.Abs(end.Y - z); left > 0; left--)
        {
            if (leavesX < leavesZ)
            {
                x += stepX;
                leavesX += stepX / offset.X;
            }
            else
            {
                z += stepZ;
                leavesZ += stepZ / offset.Y;
            }

            if (!IsWalkable(x, z)) return false;
        }

        return true;
    }

    /// <summary>Returns the height at a position, interpolated from the four nearest cells. Leaves out those that aren't walkable.</summary>
    /// <param name="otherwise">The result if none of them is walkable, or the terrain is <see cref="Level"/>.</param>
    public float HeightAt(Vector2 spot, float otherwise)
    {
        var (x, z) = ((int)MathF.Floor(spot.X), (int)MathF.Floor(spot.Y));
        float sum = 0, weights = 0;
        for (int i = 0; i < 4; i++)
        {
            var (column, row) = (x + (i & 1), z + (i >> 1));
            if (side == 0 || !IsWalkable(column, row)) continue;
            float weight = (1 - MathF.Abs(spot.X - column)) * (1 - MathF.Abs(spot.Y - row));
            sum += heights[(row * side) + column] * weight;
            weights += weight;
        }

        return weights > 0 ? sum / weights : otherwise;
    }

    public static Point2 CellAt(Vector2 spot) => new((int)MathF.Floor(spot.X + 0.5f), (int)MathF.Floor(spot.Y + 0.5f));
}
