using Scripting.Binding;
using Scripting.Native;

namespace Scripting;

/// <summary>What every state starts with, written in Lua, and the few functions of the host that it uses.</summary>
internal static unsafe class Prelude
{
    private static readonly byte[] text = ReadResource();

    /// <summary>Leaves on the stack what the prelude hands to the state.</summary>
    public static void Run(LuaState state)
    {
        nint lua = state.Handle;
        if (LuaState.Load(lua, text, "=prelude") is { } problem) throw new InvalidOperationException(problem);
        StandardLibraries.PushDebug(lua);
        Lua.CreateTable(lua, 0, 3);
        AddFunction(lua, "print", &Print);
        AddFunction(lua, "find", &FindScript);
        AddFunction(lua, "alive", &IsAlive);
        if (Lua.ProtectedCall(lua, 2, 4, 0) != 0) throw new InvalidOperationException(Texts.Get(lua, -1));
    }

    private static int Print(LuaCall call)
    {
        Log.Info(call.Text(1) ?? "");
        return call.Return();
    }

    private static int IsAlive(LuaCall call) => call.Return(call.Any(1) is not null);

    /// <summary>Gives the script as a function, or nil and what is wrong with it.</summary>
    private static int FindScript(LuaCall call)
    {
        if (LuaState.Of(call.Stack).Load(call.Stack, call.Text(1) ?? "") is not { } problem) return 1;
        Lua.PushNil(call.Stack);
        return 1 + call.Return(problem);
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
