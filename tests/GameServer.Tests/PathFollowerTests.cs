/*
 * Checks path finding on a small generated height map: it is written to a temporary file, loaded
 * as ground, and crossed by a simulated walker in small steps.
 */
using System.Runtime.InteropServices;
using GameServer.Land;

namespace GameServer.Tests;

public sealed class PathFollowerTests : IDisposable
{
    private const int Side = 30;

    private readonly string file = Path.GetTempFileName();

    public void Dispose() => File.Delete(file);

    [Fact]
    public void A_path_leads_around_obstacles_and_ends_as_near_as_possible_to_the_destination()
    {
        // A slope along x, with a wall at x = 15 that ends at z = 20, and an unwalkable pond.
        float[] heights = [.. Enumerable.Range(0, Side * Side).Select(static i => (X: i % Side, Z: i / Side))
            .Select(static at => (at.X == 15 && at.Z < 20) || (at.X > 24 && at.Z < 4) ? float.NaN : at.X / 2f)];
        File.WriteAllBytes(file, MemoryMarshal.AsBytes(heights.AsSpan()));
        var ground = Ground.Load(file);
        // Heights are interpolated, as 6.5 / 2 = 3.25 shows. Beside the wall, the height at x = 14
        // counts, 14 / 2 = 7, and in the pond the given fallback is returned.
        Assert.Equal((3.25f, 7f, -1f), (ground.HeightAt(new(6.5f, 3), 0), ground.HeightAt(new(14.9f, 5), 0), ground.HeightAt(new(28, 1), -1)));

        Assert.Equal(new Vector2(20, 10), Walk(new(10, 10), new(20, 10)));
        // The destination lies in the pond, so the walker must stop at its edge.
        Assert.InRange(Vector2.Distance(Walk(new(20, 10), new(28, 1)), new(28, 1)), 2, 5);

        Vector2 Walk(Vector2 at, Vector2 to)
        {
            var guide = new PathFollower(ground);
            // At most about 600 steps of 0.3, which ends the walk when the destination can't be
            // reached.
            for (double now = 0; now < 60 && at != to; now += 0.1)
            {
                at = PlaceMath.MoveTowards(at, guide.NextWaypoint(at, to, now), 0.3f);
                Assert.True(ground.IsWalkable(at), $"{at} is in the wall.");
            }

            return at;
        }
    }
}
