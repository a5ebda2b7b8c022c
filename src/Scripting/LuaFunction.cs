using Scripting.Binding;
using Scripting.Native;

namespace Scripting;

/// <summary>A Lua function. When a call fails, <see cref="LuaState.Failed"/> is raised and the call returns the default.</summary>
public sealed class LuaFunction : LuaReference
{
    private List<object>? delegates;

    internal LuaFunction(LuaState state, nint identity, int key) : base(state, identity, key)
    {
    }

    public void Call(params ReadOnlySpan<LuaValue> arguments)
    {
        if (!IsAlive) return;
        using var call = new ScriptCall(State);
        Push(State.Handle);
        call.Run(arguments, 0);
    }

    /// <summary>Calls the function and returns its first result; the default when that can't be converted to <typeparamref name="T"/>.</summary>
    public T? Call<T>(params ReadOnlySpan<LuaValue> arguments)
    {
        if (!IsAlive) return default;
        using var call = new ScriptCall(State);
        Push(State.Handle);
        return call.Run(arguments, 1) ? call.Result<T>() : default;
    }

    /// <summary>Calls the function and returns all its results; null when the call failed.</summary>
    public object?[]? CallForAll(params ReadOnlySpan<LuaValue> arguments)
    {
        if (!IsAlive) return null;
        using var call = new ScriptCall(State);
        Push(State.Handle);
        return call.Run(arguments, Lua.MultipleResults) ? call.Results() : null;
    }

    /// <summary>Returns the function as a delegate, always the same for a delegate type, so that an event handler can be removed again.</summary>
    internal T As<T>()
    {
        foreach (object made in delegates ??= [])
            if (made is T known) return known;

        var make = CallbackType<T>.Make ?? throw new InvalidCastException($"A Lua function can't be converted to {typeof(T).Name}.");
        var callback = make(this);
        delegates.Add(callback!);
        return callback;
    }
}
