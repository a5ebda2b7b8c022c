using BenchmarkDotNet.Attributes;

namespace Bench;

/// <summary>The cost of a frame with 5,000 behaviours that override <see cref="Behaviour.OnFrame"/>.</summary>
[MemoryDiagnoser]
public class BehaviourBenchmark
{
    [GlobalSetup]
    public void Build()
    {
        for (int i = 0; i < 5000; i++) new GameObject("one of many").AddComponent<Listener>();
    }

    [Benchmark]
    public void RunFrame() => GameLoop.RunFrame(1 / 60.0);

    public sealed class Listener : Behaviour
    {
        protected internal override void OnFrame()
        {
        }
    }
}
