using System.Text;
using Scripting.Native;

namespace Scripting;

/// <summary>
/// A protected call from C# into Lua. Create it, push the function and perhaps arguments, run it, and read the results. Disposing restores
/// the stack.
/// </summary>
internal readonly ref struct ScriptCall : IDisposable
{
    public const int RoomOnStack = 16;

    private readonly LuaState state;
    private readonly nint lua;
    private readonly int top;

    public ScriptCall(LuaState state)
    {
        state.Enter();
        this.state = state;
        lua = state.Handle;
        top = Lua.Top(lua);
        if (!Frame.IsKnown || !Frame.HasRoom(lua, RoomOnStack)) Lua.CheckStack(lua, RoomOnStack);
        Lua.RawGetAt(lua, Lua.RegistryIndex, state.ReportKey);
    }

    /// <summary>Calls the pushed function. False when it fails, which is reported.</summary>
    /// <param name="arguments">Further arguments, after those that were pushed.</param>
    /// <param name="results">The number of results to keep; <see cref="Lua.MultipleResults"/> keeps all.</param>
    public bool Run(ReadOnlySpan<LuaValue> arguments, int results)
    {
        if (arguments.Length > 0) Lua.CheckStack(lua, arguments.Length + RoomOnStack);
        foreach (ref readonly var argument in arguments) argument.Push(state, lua);

        nint caller = state.StackSampler.Running;
        state.StackSampler.Running = lua;
        int status = Lua.ProtectedCall(lua, Lua.Top(lua) - top - 2, results, top + 1);
        state.StackSampler.Running = caller;
        if (status == 0) return true;

        state.ReportError(Lua.TypeOf(lua, -1) == LuaType.Text ? Encoding.UTF8.GetString(Texts.View(lua, -1)) : "an error without a message");
        return false;
    }

    /// <summary>
    /// Returns the value on top of the stack, such as the only result, or the default when it can't be converted to <typeparamref name="T"/>. As a
    /// boolean, 0 is false, and any string, table or existing object is true.
    /// </summary>
    public T? Result<T>()
    {
        if (Reader.TryRead(state, lua, -1, out T? value)) return value;
        return typeof(T) == typeof(bool) && Reader.Get(state, lua, -1) is not null ? (T)(object)true : default;
    }

    public object?[] Results()
    {
        var results = new object?[Lua.Top(lua) - top - 1];
        for (int i = 0; i < results.Length; i++) results[i] = Reader.Get(state, lua, top + 2 + i);
        return results;
    }

    public void Dispose()
    {
        Lua.SetTop(lua, top);
        state.Leave();
    }
}
