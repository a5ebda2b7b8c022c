using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Scripting.Native;

/// <summary>Lets another thread find out what a script is doing that doesn't come back.</summary>
internal sealed unsafe class Whereabouts
{
    private readonly Lock changing = new();
    private readonly ManualResetEventSlim answered = new();
    private volatile string? answer;

    /// <summary>The thread of Lua that runs at the moment, or ran last; 0 once the state is closed.</summary>
    public nint Running { get; set; }

    /// <summary>A coroutine gives way to the one that resumed it. It may be thrown away from here on.</summary>
    public void Leave(nint back)
    {
        lock (changing) Running = back;
    }

    /// <summary>Has the script describe its calls at its next instruction; null when it runs none in time.</summary>
    public string? Ask(TimeSpan patience)
    {
        answer = null;
        answered.Reset();
        SetHook(&Answer, Lua.CountHook);
        answered.Wait(patience);
        SetHook(null, 0);
        return answer;
    }

    private void SetHook(delegate* unmanaged[Cdecl]<nint, nint, void> hook, int mask)
    {
        lock (changing)
            if (Running != 0) Lua.SetHook(Running, hook, mask, 1);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Answer(nint lua, nint activation)
    {
        Lua.SetHook(lua, null, 0, 0);
        Lua.Traceback(lua, lua, null, 0);
        var asked = LuaState.Of(lua).Whereabouts;
        asked.answer = Texts.Get(lua, -1);
        Lua.Pop(lua, 1);
        asked.answered.Set();
    }
}
