using System.Collections;
using Scripting.Native;

namespace Scripting;

/// <summary>A function of Lua as the steps of a routine: each runs to the next <c>coroutine.yield</c>, which says what to wait for.</summary>
internal sealed unsafe class ScriptSteps(LuaFunction function) : IEnumerator
{
    private const int Yielded = 1;

    private readonly LuaState state = function.State;
    private nint thread;
    private int key;

    public object? Current { get; private set; }

    public bool MoveNext()
    {
        if (!state.IsOpen || (thread == 0 && !TryStart())) return false;

        int count;
        int status = state.Resume(thread, &count);
        Current = status == Yielded && count > 0 ? Reader.Get(state, thread, -count) : null;
        if (status == Yielded)
        {
            Lua.Pop(thread, count);
            return true;
        }

        if (status != 0) state.ReportFailure(thread);
        Lua.CloseThread(thread, state.Handle);
        Lua.Release(state.Handle, Lua.RegistryIndex, key);
        thread = 0;
        return false;
    }

    public void Reset() => throw new NotSupportedException("A script can't be run backwards.");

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
