using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Scripting.Native;

/// <summary>Reads the call stack of a running script from another thread, for example of one that hangs.</summary>
internal sealed unsafe class StackSampler(Memory memory)
{
    private readonly Lock changing = new();
    private readonly ManualResetEventSlim answered = new();
    private volatile string? answer;

    /// <summary>The running Lua thread; the main thread while no script runs.</summary>
    public nint Running
    {
        get => memory.Running;
        set => memory.Running = value;
    }

    /// <summary>The main Lua thread; 0 once the state is closed.</summary>
    public nint Main { get; set; }

    /// <summary>Sets the running Lua thread back to the one that resumed a coroutine. The coroutine may be freed afterwards.</summary>
    public void Leave(nint back)
    {
        lock (changing) Running = back;
    }

    public void Close()
    {
        lock (changing) Main = Running = 0;
    }

    /// <summary>Returns the call stack at the script's next instruction; null when no script runs within <paramref name="patience"/>.</summary>
    public string? Sample(TimeSpan patience)
    {
        answer = null;
        answered.Reset();
        SetHook(&Answer, 1);
        answered.Wait(patience);
        SetHook(null, 0);
        return answer;
    }

    /// <summary>Sets the function that Lua calls after every <paramref name="instructions"/> instructions; null removes it. Thread-safe.</summary>
    public void SetHook(delegate* unmanaged[Cdecl]<nint, nint, void> hook, int instructions)
    {
        lock (changing)
        {
            if (Main == 0) return;
            SetHook(Main, hook, instructions);
            SetHook(Running, hook, instructions);
        }
    }

    /// <summary>Returns the call stack of the script that a hook has interrupted.</summary>
    public string Describe(nint lua)
    {
        memory.IsLimitSuspended = true;
        Lua.Traceback(lua, lua, null, 0);
        string calls = Texts.Get(lua, -1);
        Lua.Pop(lua, 1);
        memory.IsLimitSuspended = false;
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
        var asked = LuaState.Of(lua).StackSampler;
        asked.answer = asked.Describe(lua);
        asked.answered.Set();
    }
}
