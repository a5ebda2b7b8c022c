/*
 * Times single crossings between Lua and C#, in both directions, for the generated bindings and
 * for NLua, which binds by reflection. Prepare runs the same script in two separate Lua states and
 * keeps the functions and the table it defines, so that no benchmark includes the lookup of a
 * global. Calls into C# are repeated by a loop inside Lua, whereas calls from C# cross once per
 * invocation. The loops share one target, whose field they only read.
 */
using BenchmarkDotNet.Attributes;
using Scripting;

namespace Bench;

/// <summary>An exposed type that scripts use through the generated bindings, and through a library that binds by reflection.</summary>
[Exposed]
public sealed class Target
{
    [Exposed] public double value = 3;

    [Exposed] public double Add(double a, double b) => a + b;
}

/// <summary>Calls between scripts and C#, compared with a binding by reflection. The times are for a single call.</summary>
[MemoryDiagnoser, MinColumn]
public class ScriptingBenchmarks
{
    /// <summary>
    /// The Lua loops run this often in one invocation, and BenchmarkDotNet divides by the same
    /// number: an invocation of 1 ms is reported as 100 ns. Entering the loop from C# thus adds
    /// only 1/10,000 of its cost to each result.
    /// </summary>
    private const int Crossings = 10_000;

    private const string Loops = """
        function callMethod(target, n) for _ = 1, n do target:Add(1, 2) end end
        function readField(target, n) local value for _ = 1, n do value = target.value end end
        function inTurn(target, n) for _ = 1, n do target:Add(target.value, 2) end end
        function add(a, b) return a + b end
        entity = { speed = 4.5, turn = function(self, by) return by end }
        """;

    private readonly Target target = new();
    private readonly LuaState lua = new();
    private readonly NLua.Lua other = new();
    private LuaFunction callMethod = null!;
    private LuaFunction readField = null!;
    private LuaFunction inTurn = null!;
    private LuaFunction add = null!;
    private LuaTable entity = null!;
    private NLua.LuaFunction otherCallMethod = null!;
    private NLua.LuaFunction otherReadField = null!;
    private NLua.LuaFunction otherInTurn = null!;
    private NLua.LuaFunction otherAdd = null!;

    [GlobalSetup]
    public void Prepare()
    {
        // Only this state gets the generated bindings; NLua finds the members of the target by
        // reflection.
        ScriptBindings.Register(lua);
        lua.DoString(Loops);
        callMethod = lua.GetFunction("callMethod")!;
        readField = lua.GetFunction("readField")!;
        inTurn = lua.GetFunction("inTurn")!;
        add = lua.GetFunction("add")!;
        entity = lua.GetTable("entity")!;

        other.DoString(Loops);
        otherCallMethod = other.GetFunction("callMethod");
        otherReadField = other.GetFunction("readField");
        otherInTurn = other.GetFunction("inTurn");
        otherAdd = other.GetFunction("add");
    }

    [Benchmark(OperationsPerInvoke = Crossings)]
    public void MethodFromLua() => callMethod.Call(LuaValue.From(target), Crossings);

    [Benchmark(OperationsPerInvoke = Crossings)]
    public void FieldFromLua() => readField.Call(LuaValue.From(target), Crossings);

    /// <summary>Reads a field and calls a method in turn, since an optimization for one of them may slow down the other.</summary>
    [Benchmark(OperationsPerInvoke = Crossings)]
    public void BothInTurn() => inTurn.Call(LuaValue.From(target), Crossings);

    [Benchmark]
    public double FunctionFromCode() => add.Call<double>(1.0, 2.0);

    [Benchmark]
    public float TableFieldFromCode() => entity.Get("speed", 0f);

    [Benchmark]
    public double TableFunctionFromCode() => entity.Call<double>("turn", 2.0);

    [Benchmark(OperationsPerInvoke = Crossings)]
    public void MethodFromNLua() => otherCallMethod.Call(target, Crossings);

    [Benchmark(OperationsPerInvoke = Crossings)]
    public void FieldFromNLua() => otherReadField.Call(target, Crossings);

    [Benchmark(OperationsPerInvoke = Crossings)]
    public void BothInTurnNLua() => otherInTurn.Call(target, Crossings);

    /// <summary>
    /// Both arguments are doubles, so Lua returns 3.0 as a boxed double. The cast unboxes and needs
    /// exactly that type: a boxed integer would throw.
    /// </summary>
    [Benchmark]
    public double NLuaFunctionFromCode() => (double)otherAdd.Call(1.0, 2.0)[0];
}
