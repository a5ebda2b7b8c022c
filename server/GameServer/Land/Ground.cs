using System.Runtime.InteropServices;

namespace GameServer.Land;

/// <summary>How high the land is at each metre, and where one can walk.</summary>
internal sealed class Ground
{
    /// <summary>Row by row along x, from the origin on. Where nobody can stand there is no number.</summary>
    private readonly float[] heights;
    private readonly int side;

    private Ground(float[] heights) => (this.heights, side) = (heights, (int)MathF.Sqrt(heights.Length));

    /// <summary>Where one can go anywhere.</summary>
    public static Ground Level { get; } = new([]);

    /// <param name="file">What the packer made of a scene's "footholds". Without it the land is level.</param>
    public static Ground Load(string file) => file.Length == 0 ? Level : new(MemoryMarshal.Cast<byte, float>(File.ReadAllBytes(file)).ToArray());

    public bool IsFree(int x, int z) => side == 0 || ((uint)x < side && (uint)z < side && !float.IsNaN(heights[(z * side) + x]));

    public bool IsFree(Vector2 spot) => PointAt(spot) is var (x, z) && IsFree(x, z);

    /// <summary>Whether one can walk straight from one spot to another. Where one stands already does not count.</summary>
    public bool IsFree(Vector2 from, Vector2 to)
    {
        var way = to - from;
        var (x, z) = PointAt(from);
        var end = PointAt(to);
        var (stepX, stepZ) = (MathF.Sign(way.X), MathF.Sign(way.Y));

        // The shares of the way at which it leaves the present square on either axis.
        float leavesX = stepX == 0 ? float.MaxValue : (x + (stepX / 2f) - from.X) / way.X;
        float leavesZ = stepZ == 0 ? float.MaxValue : (z + (stepZ / 2f) - from.Y) / way.Y;
        for (int left = Math.Abs(end.X - x) + Math.Abs(end.Y - z); left > 0; left--)
        {
            if (leavesX < leavesZ)
            {
                x += stepX;
                leavesX += stepX / way.X;
            }
            else
            {
                z += stepZ;
                leavesZ += stepZ / way.Y;
            }

            if (!IsFree(x, z)) return false;
        }

        return true;
    }

    /// <summary>The height of a spot, between those of the points around it on which one can stand.</summary>
    /// <param name="otherwise">The answer where there are none.</param>
    public float HeightAt(Vector2 spot, float otherwise)
    {
        var (x, z) = ((int)MathF.Floor(spot.X), (int)MathF.Floor(spot.Y));
        float sum = 0, weights = 0;
        for (int i = 0; i < 4; i++)
        {
            var (column, row) = (x + (i & 1), z + (i >> 1));
            if (side == 0 || !IsFree(column, row)) continue;
            float weight = (1 - MathF.Abs(spot.X - column)) * (1 - MathF.Abs(spot.Y - row));
            sum += heights[(row * side) + column] * weight;
            weights += weight;
        }

        return weights > 0 ? sum / weights : otherwise;
    }

    public static Point2 PointAt(Vector2 spot) => new((int)MathF.Floor(spot.X + 0.5f), (int)MathF.Floor(spot.Y + 0.5f));
}
