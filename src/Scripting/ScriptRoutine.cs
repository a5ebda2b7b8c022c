using System.Collections;
using System.Text;
using Scripting.Native;

namespace Scripting;

/// <summary>
/// Runs a Lua coroutine as a <see cref="Routine"/>. Each step runs to the next <c>coroutine.yield</c>, whose value says what to wait for.
/// </summary>
internal sealed unsafe class ScriptRoutine(LuaFunction function) : IReleasableRoutine
{
    private const int Yielded = 1;

    private readonly LuaState state = function.State;
    private nint thread;

    /// <summary>Registry key that keeps the Lua thread alive. 0 without a thread, or after <see cref="Release"/> has removed the key.</summary>
    private int key;
    private Routine? restsFor;

    /// <summary>Releases the Lua thread of a routine that was stopped before its end.</summary>
    ~ScriptRoutine()
    {
        if (key != 0) state.References.Abandon(0, key);
    }

    public object? Current { get; private set; }

    public bool MoveNext()
    {
        if (!state.IsOpen) return false;
        using var call = new ScriptCall(state);
        if ((restsFor is not null && !TryWake()) || (thread == 0 && !TryStart())) return false;

        int count;
        int status = Resume(&count);
        Current = status == Yielded && count > 0 ? Reader.Get(state, thread, -count) : null;
        if (status == Yielded)
        {
            Lua.Pop(thread, count);
            return true;
        }

        if (status != 0) ReportFailure();
        Lua.CloseThread(thread, state.RunningRoutine);
        Lua.Release(state.Handle, Lua.RegistryIndex, key);
        thread = key = 0;
        GC.SuppressFinalize(this);
        return false;
    }

    public void Reset() => throw new NotSupportedException("A Lua coroutine can't be restarted.");

    /// <summary>Allows Lua to free the thread of a stopped routine as soon as no script refers to the routine.</summary>
    public void Release(Routine routine)
    {
        if (key == 0 || !state.IsOpen) return;
        using var call = new ScriptCall(state);
        nint lua = state.Handle;
        // The registry would keep a thread that refers to its own routine alive forever.
        Lua.RawGetAt(lua, Lua.RegistryIndex, state.StoppedThreadsKey);
        if (!state.Objects.TryPushHandle(lua, routine)) return;
        Lua.RawGetAt(lua, Lua.RegistryIndex, key);
        Lua.RawSet(lua, -3);
        Lua.Release(lua, Lua.RegistryIndex, key);
        (key, restsFor) = (0, routine);
    }

    /// <summary>Keeps the Lua thread alive again when a stopped routine is resumed.</summary>
    public void Wake()
    {
        if (restsFor is not null && state.IsOpen) TryWake();
    }

    /// <summary>Restores the registry reference to the Lua thread. False if Lua has freed the thread meanwhile.</summary>
    private bool TryWake()
    {
        using var call = new ScriptCall(state);
        nint lua = state.Handle;
        Lua.RawGetAt(lua, Lua.RegistryIndex, state.StoppedThreadsKey);
        if (!state.Objects.TryPushHandle(lua, restsFor!) || Lua.RawGet(lua, -2) != LuaType.Thread) return false;
        (key, restsFor) = (Lua.Reference(lua, Lua.RegistryIndex), null);
        return true;
    }

    private int Resume(int* count)
    {
        nint caller = state.StackSampler.Running;
        nint outer = state.RunningRoutine;
        state.StackSampler.Running = state.RunningRoutine = thread;

        // The outer routine is passed so that Lua counts nested calls across routines: a routine that starts itself ends in a Lua error,
        // not in a stack overflow.
        int status = Lua.Resume(thread, outer, 0, count);
        state.RunningRoutine = outer;
        state.StackSampler.Leave(caller);
        return status;
    }

    /// <summary>
    /// Reports the error that ended the routine, with a stack trace. If the routine failed to start, the trace is that of the outer routine.
    /// </summary>
    private void ReportFailure()
    {
        string message = Reader.Get(state, thread, -1)?.ToString() ?? "nil";
        string report = Describe(thread, message);
        state.ReportError(report.EndsWith("stack traceback:", StringComparison.Ordinal) ? Describe(state.RunningRoutine, message) : report);
    }

    private string Describe(nint calls, string message)
    {
        fixed (byte* text = Encoding.UTF8.GetBytes(message + "\0")) Lua.Traceback(state.Handle, calls, text, 0);
        string report = Encoding.UTF8.GetString(Texts.View(state.Handle, -1));
        Lua.Pop(state.Handle, 1);
        return report;
    }

    private bool TryStart()
    {
        if (!function.IsAlive) return false;
        thread = Lua.NewThread(state.Handle);
        key = Lua.Reference(state.Handle, Lua.RegistryIndex);
        function.Push(thread);
        function.Dispose();
        return true;
    }
}
