using BenchmarkDotNet.Attributes;
using KX.Core;

/// <summary>One message to thirty views: it may cost the message, and nothing else.</summary>
[MemoryDiagnoser]
public class MessageBenchmarks
{
    private const int Views = 30;
    private readonly Facade facade = new();

    [GlobalSetup]
    public void Listen()
    {
        for (int i = 0; i < Views; i++) Controller.instance.RegisterViewCommand(new View(), ["tick"]);
    }

    [Benchmark]
    public bool DeliverToThirtyViews() => facade.SendMessageCommand("tick");
}
