using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Scripting.Native;

/// <summary>Lets another thread find out what a script is doing that doesn't come back.</summary>
internal sealed unsafe class Whereabouts(Memory memory)
{
    private readonly Lock changing = new();
    private readonly ManualResetEventSlim answered = new();
    private volatile string? answer;

    /// <summary>The thread of Lua that runs at the moment, or ran last.</summary>
    public nint Running
    {
        get => memory.Running;
        set => memory.Running = value;
    }

    /// <summary>The thread that the program itself calls; 0 once the state is closed.</summary>
    public nint Main { get; set; }

    /// <summary>A coroutine gives way to the one that resumed it. It may be thrown away from here on.</summary>
    public void Leave(nint back)
    {
        lock (changing) Running = back;
    }

    public void Close()
    {
        lock (changing) Main = Running = 0;
    }

    /// <summary>Has the script describe its calls at its next instruction; null when it runs none in time.</summary>
    public string? Ask(TimeSpan patience)
    {
        answer = null;
        answered.Reset();
        SetHook(&Answer, 1);
        answered.Wait(patience);
        SetHook(null, 0);
        return answer;
    }

    /// <summary>Has Lua call something after so many instructions, from any thread. Finalizers and handlers of errors are no hiding places.</summary>
    public void SetHook(delegate* unmanaged[Cdecl]<nint, nint, void> hook, int instructions)
    {
        lock (changing)
        {
            if (Main == 0) return;
            SetHook(Main, hook, instructions);
            SetHook(Running, hook, instructions);
        }
    }

    /// <summary>The calls of the script that a hook has interrupted.</summary>
    public string Describe(nint lua)
    {
        memory.IsOpenToAll = true;
        Lua.Traceback(lua, lua, null, 0);
        string calls = Texts.Get(lua, -1);
        Lua.Pop(lua, 1);
        memory.IsOpenToAll = false;
        return calls;
    }

    private static void SetHook(nint lua, delegate* unmanaged[Cdecl]<nint, nint, void> hook, int instructions)
    {
        if (Frame.IsKnown && hook != null) Frame.AllowHooks(lua);
        Lua.SetHook(lua, hook, hook == null ? 0 : Lua.CountHook, instructions);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Answer(nint lua, nint activation)
    {
        Lua.SetHook(lua, null, 0, 0);
        var asked = LuaState.Of(lua).Whereabouts;
        asked.answer = asked.Describe(lua);
        asked.answered.Set();
    }
}
