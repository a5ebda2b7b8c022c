/*
 * Measures sweeps and raycasts against the colliders of SampleWorld. Build draws 1,000 starting
 * points and horizontal directions from a fixed seed, and the benchmarks share them, so their
 * times compare the kinds of query rather than the places. They return the number of hits, which
 * keeps the queries' results in use.
 */
using BenchmarkDotNet.Attributes;
using Engine.Physics;

namespace Bench;

/// <summary>The physics queries of the movement code: sphere and capsule sweeps at hip height, and raycasts to the ground.</summary>
[MemoryDiagnoser]
public class PhysicsBenchmark
{
    private const int Count = 1000;

    private readonly (Vector3 From, Vector3 Way)[] moves = new (Vector3, Vector3)[Count];

    [GlobalSetup]
    public void Build()
    {
        SampleWorld.Build();
        var random = new Random(2);
        for (int i = 0; i < Count; i++)
        {
            var place = SampleWorld.OnGround(random.NextSingle() * SampleWorld.Side, random.NextSingle() * SampleWorld.Side);
            var way = Vector3.Transform(Vector3.UnitX, Mathx.Euler(0, random.NextSingle() * 360, 0));
            // At 0.8 above the ground, a sphere of radius 0.6 starts 0.2 clear of it where the
            // ground is level.
            moves[i] = (place + new Vector3(0, 0.8f, 0), way);
        }
    }

    [Benchmark(Description = "1,000 sphere sweeps of 0.4 units")]
    public int Steps() => Sweep(0.4f);

    [Benchmark(Description = "1,000 sphere sweeps of 10 units")]
    public int LongSweeps() => Sweep(10);

    [Benchmark(Description = "1,000 capsule sweeps of 10 units")]
    public int CapsuleSweeps()
    {
        int hits = 0;
        foreach (var (from, way) in moves)
            if (PhysicsWorld.CapsuleCast(from, from + Vector3.UnitY, 0.3f, way, 10, LayerMask.All, out _)) hits++;
        return hits;
    }

    [Benchmark(Description = "1,000 rays down to the ground")]
    public int Rays()
    {
        int hits = 0;
        // Starts 0.8 above the ground, so a ray usually ends long before its limit of 50.
        foreach (var (from, _) in moves)
            if (PhysicsWorld.Raycast(from, -Vector3.UnitY, 50, LayerMask.All, out _)) hits++;
        return hits;
    }

    /// <summary>
    /// Both sphere benchmarks come here, so that only the length differs between them.
    /// </summary>
    private int Sweep(float length)
    {
        int hits = 0;
        foreach (var (from, way) in moves)
            if (PhysicsWorld.SphereCast(from, 0.6f, way, length, LayerMask.All, out _)) hits++;
        return hits;
    }
}
