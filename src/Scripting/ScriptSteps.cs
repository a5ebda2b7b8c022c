using System.Collections;
using System.Text;
using Scripting.Native;

namespace Scripting;

/// <summary>A function of Lua as the steps of a routine: each runs to the next <c>coroutine.yield</c>, which says what to wait for.</summary>
internal sealed unsafe class ScriptSteps(LuaFunction function) : IRestingSteps
{
    private const int Yielded = 1;

    private readonly LuaState state = function.State;
    private nint thread;

    /// <summary>Where the registry has the thread; 0 while the steps rest.</summary>
    private int key;
    private Routine? restsFor;

    /// <summary>A routine that is stopped before its end leaves its thread behind.</summary>
    ~ScriptSteps()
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

    public void Reset() => throw new NotSupportedException("A script can't be run backwards.");

    /// <summary>
    /// A script may hold its own routine. So that both can be freed, the thread now lives as long as Lua's handle of the routine,
    /// and no longer by itself.
    /// </summary>
    public void Rest(Routine routine)
    {
        if (key == 0 || !state.IsOpen) return;
        using var call = new ScriptCall(state);
        nint lua = state.Handle;
        Lua.RawGetAt(lua, Lua.RegistryIndex, state.RestingKey);
        if (!state.Objects.TryPushHandle(lua, routine)) return;
        Lua.RawGetAt(lua, Lua.RegistryIndex, key);
        Lua.RawSet(lua, -3);
        Lua.Release(lua, Lua.RegistryIndex, key);
        (key, restsFor) = (0, routine);
    }

    /// <summary>Holds the thread again at once: the next step may be far off, and no script has to keep the routine until then.</summary>
    public void Wake()
    {
        if (restsFor is not null && state.IsOpen) TryWake();
    }

    /// <summary>False when Lua has freed the thread, since no script held the routine any more.</summary>
    private bool TryWake()
    {
        using var call = new ScriptCall(state);
        nint lua = state.Handle;
        Lua.RawGetAt(lua, Lua.RegistryIndex, state.RestingKey);
        if (!state.Objects.TryPushHandle(lua, restsFor!) || Lua.RawGet(lua, -2) != LuaType.Thread) return false;
        (key, restsFor) = (Lua.Reference(lua, Lua.RegistryIndex), null);
        return true;
    }

    private int Resume(int* count)
    {
        nint caller = state.Whereabouts.Running;
        nint outer = state.RunningRoutine;
        state.Whereabouts.Running = state.RunningRoutine = thread;

        // Lua goes on counting nested calls from the outer routine. So one that starts itself ends in an error, not in a stack overflow of the program.
        int status = Lua.Resume(thread, outer, 0, count);
        state.RunningRoutine = outer;
        state.Whereabouts.Leave(caller);
        return status;
    }

    /// <summary>The error is on top of the thread's own stack, and its calls are still there to be described. One that could not even start has none: then those of the outer routine tell where.</summary>
    private void ReportFailure()
    {
        string message = Reader.Get(state, thread, -1)?.ToString() ?? "nil";
        string report = Describe(thread, message);
        state.Tell(report.EndsWith("stack traceback:", StringComparison.Ordinal) ? Describe(state.RunningRoutine, message) : report);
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
