using Scripting.Binding;
using Scripting.Native;

namespace Scripting;

/// <summary>A function of Lua. A call that fails is told to <see cref="LuaState.Failed"/> and gives the default.</summary>
public sealed class LuaFunction : LuaReference
{
    private List<object>? delegates;

    internal LuaFunction(LuaState state, nint identity, int key) : base(state, identity, key)
    {
    }

    public void Call(params ReadOnlySpan<LuaValue> arguments)
    {
        if (!IsAlive) return;
        int top = State.BeginCall();
        Push(State.Handle);
        State.Run(top, arguments, 0);
        State.EndCall(top);
    }

    /// <summary>Gives the first result, or the default when that can't be a <typeparamref name="T"/>.</summary>
    public T? Call<T>(params ReadOnlySpan<LuaValue> arguments)
    {
        if (!IsAlive) return default;
        int top = State.BeginCall();
        Push(State.Handle);
        var result = State.Run(top, arguments, 1) ? State.Result<T>() : default;
        State.EndCall(top);
        return result;
    }

    /// <summary>Gives all results; null when the call failed.</summary>
    public object?[]? CallForAll(params ReadOnlySpan<LuaValue> arguments)
    {
        if (!IsAlive) return null;
        int top = State.BeginCall();
        Push(State.Handle);
        var results = State.Run(top, arguments, Lua.MultipleResults) ? State.Results(top) : null;
        State.EndCall(top);
        return results;
    }

    /// <summary>The function as a delegate: always the same one, so that what was added can be removed again.</summary>
    internal T As<T>()
    {
        foreach (object made in delegates ??= [])
            if (made is T known) return known;

        var make = CallbackType<T>.Make ?? throw new InvalidCastException($"A function of Lua can't be a {typeof(T).Name}.");
        var callback = make(this);
        delegates.Add(callback!);
        return callback;
    }
}
