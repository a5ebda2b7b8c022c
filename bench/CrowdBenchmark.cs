/*
 * Times frames of 300 navigation agents in the sample world. Build has to go in order: the world,
 * then the navigation surface over it, then the agents at random places. The fixed seed repeats
 * the same sequence of places in each run.
 */
using BenchmarkDotNet.Attributes;
using Engine.Navigation;

namespace Bench;

/// <summary>Crowd simulation: 300 navigation agents that walk through the sample world and avoid each other.</summary>
[MemoryDiagnoser]
public class CrowdBenchmark
{
    private readonly NavigationAgent[] agents = new NavigationAgent[300];
    private readonly Random random = new(5);

    [GlobalSetup]
    public void Build()
    {
        SampleWorld.Build();
        new GameObject("navigation").AddComponent<NavigationSurface>().Build();
        for (int i = 0; i < agents.Length; i++)
        {
            var agent = new GameObject("agent");
            agent.Transform.Position = Anywhere();
            agents[i] = agent.AddComponent<NavigationAgent>();
        }
    }

    [Benchmark(Description = "A frame of 300 agents")]
    public void Frame()
    {
        // Only one agent gets a new destination per frame, so each is redirected about once in 300
        // frames.
        var agent = agents[random.Next(agents.Length)];
        agent.SetDestination(Anywhere());
        GameLoop.RunFrame(0.016);
    }

    /// <summary>
    /// Both coordinates lie between 60 and 140.
    /// </summary>
    private Vector3 Anywhere() => SampleWorld.OnGround(60 + (random.NextSingle() * 80), 60 + (random.NextSingle() * 80));
}
