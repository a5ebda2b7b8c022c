/*
 * Measures the three checks that a walking entity makes for a step, on the world that SampleWorld
 * builds. Build draws 1,000 places and horizontal directions from a fixed seed, so that runs can
 * be compared. Walk puts one entity at these places in turn and counts the steps that pass.
 */
using BenchmarkDotNet.Attributes;
using KX.Entites;
using KX.Utility;

namespace Bench;

/// <summary>Movement checks of the motor all over the sample world: obstacles ahead, slope, height of the ground.</summary>
[MemoryDiagnoser]
public class MoveBenchmarks
{
    private const int Steps = 1000;

    private readonly (Vector3 Place, Vector3 Way)[] steps = new (Vector3, Vector3)[Steps];
    private MovableEntity walker = null!;

    [GlobalSetup]
    public void Build()
    {
        SampleWorld.Build();
        walker = new GameObject("walker").AddComponent<MovableEntity>();
        walker.positionAgent = walker.Transform;
        var random = new Random(4);
        for (int i = 0; i < Steps; i++)
        {
            var place = SampleWorld.OnGround(random.NextSingle() * SampleWorld.Side, random.NextSingle() * SampleWorld.Side);
            steps[i] = (place, Vector3.Transform(Vector3.UnitX, Mathx.Euler(0, random.NextSingle() * 360, 0)));
        }
    }

    [Benchmark(Description = "1,000 steps of a walker")]
    public int Walk()
    {
        int free = 0;
        foreach (var (place, way) in steps)
        {
            walker.Transform.Position = place;
            // A copy, because a foreach variable cannot be passed by ref. The later checks use
            // whatever direction and distance CheckCanMoveTo leaves behind.
            var direction = way;
            float distance = 0.1f;
            // A step that fails one check skips the rest, so blocked steps cost less.
            if (MoveUtil.CheckCanMoveTo(walker, 0.1f, ref direction, ref distance) && MoveUtil.CheckSlope(walker, direction)
                && MoveUtil.CheckDownRayCast(walker, place + (direction * distance) + Vector3.UnitY, out _, 3)) free++;
        }

        return free;
    }
}
