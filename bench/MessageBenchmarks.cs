using BenchmarkDotNet.Attributes;
using KX.Core;
using Scripting;

/// <summary>Message dispatch: to thirty views, and to one of 300 entity views by its id. Only the message itself should be allocated.</summary>
[MemoryDiagnoser]
public class MessageBenchmarks
{
    private const int Views = 30, Entities = 300;
    private readonly Facade facade = new();
    private readonly LuaState lua = new();
    private object? body;

    [GlobalSetup]
    public void Listen()
    {
        for (int i = 0; i < Views; i++) Controller.instance.RegisterViewCommand(new View(), ["tick"]);
        for (int i = 0; i < Entities; i++) Controller.instance.RegisterViewCommand(new Figure(i), ["hit"]);
        body = lua.DoString("return { id = 170, duration = 0.1 }")![0];
    }

    [Benchmark]
    public bool DeliverToThirtyViews() => facade.SendMessageCommand("tick");

    [Benchmark]
    public bool DeliverToOneOf300Entities() => facade.SendMessageCommand("hit", body);

    private sealed class Figure : EntityView
    {
        public Figure(long id) => entityId = id;
    }
}
