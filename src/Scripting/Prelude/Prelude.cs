using System.Collections;
using Scripting.Binding;
using Scripting.Native;
using Scripting.Protocol;

namespace Scripting;

/// <summary>Runs the prelude, a Lua script with which each state starts, and provides the C# functions that it uses.</summary>
internal static unsafe class Prelude
{
    private static readonly byte[] text = ReadResource();

    /// <summary>Runs the prelude. Leaves its return values on the stack for the constructor of <see cref="LuaState"/>.</summary>
    public static void Run(LuaState state)
    {
        nint lua = state.Handle;
        if (LuaState.Load(lua, text, "=prelude") is { } problem) throw new InvalidOperationException(problem);
        StandardLibraries.PushDebug(lua);
        Lua.CreateTable(lua, 0, 16);
        AddFunction(lua, "print", &Print);
        AddFunction(lua, "find", &FindScript);
        AddFunction(lua, "alive", &IsAlive);
        AddFunction(lua, "copy", &Copy);
        AddFunction(lua, "enter", &Enter);
        AddFunction(lua, "leave", &Leave);
        AddFunction(lua, "fail", &Fail);
        AddFunction(lua, "try", &TryPattern);
        AddFunction(lua, "loadProtocol", &ProtocolModule.Load);
        AddFunction(lua, "loadProtocolFile", &ProtocolModule.LoadFile);
        AddFunction(lua, "encode", &ProtocolModule.Encode);
        AddFunction(lua, "decode", &ProtocolModule.Decode);
        AddFunction(lua, "decodeMapped", &ProtocolModule.DecodeMapped);
        AddFunction(lua, "enumeration", &ProtocolModule.Enumeration);
        if (Lua.ProtectedCall(lua, 2, 5, 0) != 0) throw new InvalidOperationException(Texts.Get(lua, -1));
    }

    private static int Print(LuaCall call)
    {
        Log.Info(call.Text(1) ?? "");
        return 0;
    }

    private static int IsAlive(LuaCall call) => call.Return(call.Any(1) is not null);

    /// <summary>Finds a script by its name and returns it as a function, or nil and the error message.</summary>
    private static int FindScript(LuaCall call)
    {
        if (LuaState.Of(call.Stack).Load(call.Stack, call.Text(1) ?? "") is not { } problem) return 1;
        Lua.PushNil(call.Stack);
        return 1 + call.Return(problem);
    }

    /// <summary>Returns a new table with the elements of a C# list, or the keys and values of a dictionary.</summary>
    private static int Copy(LuaCall call)
    {
        Lua.CreateTable(call.Stack, 0, 0);
        if (call.Any(1) is IDictionary map)
        {
            foreach (DictionaryEntry entry in map)
            {
                // A destroyed object reads as nil, which can't be a key.
                if (entry.Key is EngineObject { IsDestroyed: true } or double.NaN or float.NaN) continue;
                call.Return(entry.Key);
                call.Return(entry.Value);
                Lua.RawSet(call.Stack, -3);
            }
        }
        else
        {
            int index = 0;
            foreach (object? element in call.Self<IEnumerable>())
            {
                call.Return(element);
                Lua.RawSetAt(call.Stack, -2, ++index);
            }
        }

        return 1;
    }

    /// <summary>Called before a coroutine is resumed or closed. Marks it as running, and returns the thread that ran before.</summary>
    private static int Enter(LuaCall call)
    {
        var stackSampler = LuaState.Of(call.Stack).StackSampler;
        nint caller = stackSampler.Running;
        if (Lua.TypeOf(call.Stack, 1) == LuaType.Thread) stackSampler.Running = Lua.ToThread(call.Stack, 1);
        return call.ReturnAddress(caller);
    }

    /// <summary>
    /// Called after a coroutine has yielded or ended. Marks the previous thread as running again, and returns the coroutine's results.
    /// </summary>
    private static int Leave(LuaCall call)
    {
        LuaState.Of(call.Stack).StackSampler.Leave(call.Get<nint>(1));
        return call.Count - 1;
    }

    private static int Fail(LuaCall call)
    {
        LuaState.Of(call.Stack).ReportError(call.Text(1) ?? "");
        return 0;
    }

    /// <summary>Simulates a pattern search, and raises an error if it would take too long.</summary>
    private static int TryPattern(LuaCall call)
    {
        var text = call.Bytes(1);
        long start = call.IsMissing(3) ? 1 : call.Long(3);
        start = start > 0 ? start - 1 : start == 0 ? 0 : Math.Max(0, text.Length + start);
        if (start <= text.Length && !new PatternCostLimit(text, call.Bytes(2)).IsWithinLimit((int)start, call.Bool(4)))
            throw new LuaArgumentException(0, "this pattern search takes too long");
        return 0;
    }

    private static void AddFunction(nint lua, string name, delegate*<LuaCall, int> function)
    {
        Texts.Push(lua, name);
        Lua.PushPointer(lua, function);
        Lua.PushClosure(lua, &Entries.Call, 1);
        Lua.RawSet(lua, -3);
    }

    private static byte[] ReadResource()
    {
        using var stream = typeof(Prelude).Assembly.GetManifestResourceStream("prelude.lua")!;
        var bytes = new byte[stream.Length];
        stream.ReadExactly(bytes);
        return bytes;
    }
}
