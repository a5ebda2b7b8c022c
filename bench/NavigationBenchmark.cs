/*
 * Measures path searches and mesh changes on the world that SampleWorld builds. Build has to
 * create the world first, as that step destroys the existing scenes, and only then the navigation
 * surface and the obstacle. Paths and Carve both work on this one mesh.
 */
using BenchmarkDotNet.Attributes;
using Engine.Navigation;

namespace Bench;

/// <summary>The navigation mesh: paths from one end of the sample world to the other, and an obstacle that changes the mesh.</summary>
[MemoryDiagnoser]
public class NavigationBenchmark
{
    /// <summary>
    /// Shared by the searches, so its corners have to be counted before the next FindPath.
    /// </summary>
    private readonly NavigationPath path = new();
    private readonly (Vector3 From, Vector3 To)[] ways = new (Vector3, Vector3)[100];
    private NavigationObstacle obstacle = null!;

    [GlobalSetup]
    public void Build()
    {
        SampleWorld.Build();
        new GameObject("navigation").AddComponent<NavigationSurface>().Build();
        var random = new Random(3);
        for (int i = 0; i < ways.Length; i++)
        {
            // Paths run from x 8 to x 248, with z between 10 and 246 at both ends.
            ways[i] = (
                SampleWorld.OnGround(8, random.NextSingle() * (SampleWorld.Side - 20) + 10),
                SampleWorld.OnGround(SampleWorld.Side - 8, random.NextSingle() * (SampleWorld.Side - 20) + 10));
        }

        obstacle = new GameObject("obstacle").AddComponent<NavigationObstacle>();
        obstacle.Transform.Position = SampleWorld.OnGround(100, 100);
    }

    [Benchmark(Description = "100 paths across the world")]
    public int Paths()
    {
        int corners = 0;
        foreach (var (from, to) in ways)
        {
            NavigationWorld.FindPath(from, to, path);
            corners += path.Corners.Count;
        }

        return corners;
    }

    [Benchmark(Description = "An obstacle carves and fills up again")]
    public int Carve()
    {
        // One call only switches the obstacle on or off, so the result is the mean of carving and
        // filling.
        obstacle.Enabled = !obstacle.Enabled;
        return NavigationWorld.Version;
    }
}
