using Scripting.Native;

namespace Scripting;

/// <summary>A Lua table or function that C# keeps alive.</summary>
/// <remarks>
/// Each Lua value has at most one reference object, so references compare like the values. The garbage collector releases an
/// abandoned reference. <see cref="Dispose"/> releases it earlier, once every caller that obtained it has called the method.
/// </remarks>
public abstract class LuaReference : IDisposable
{
    private readonly nint identity;
    private int key;
    private int holders;

    private protected LuaReference(LuaState state, nint identity, int key) => (State, this.identity, this.key) = (state, identity, key);

    ~LuaReference() => State.References.Abandon(identity, key);

    /// <summary>Whether the value can be used. Once it is released or its state is closed, reads return their defaults and calls do nothing.</summary>
    public bool IsAlive => key != 0 && State.IsOpen;

    internal LuaState State { get; }

    /// <summary>The address of the value in Lua's memory, valid while <see cref="IsAlive"/>.</summary>
    private protected nint Address => identity;

    public void Dispose()
    {
        if (key == 0 || --holders > 0) return;
        GC.SuppressFinalize(this);
        State.References.Abandon(identity, key);
        key = 0;
    }

    internal void AddHolder() => holders++;

    internal void Push(nint lua)
    {
        if (IsAlive) Lua.RawGetAt(lua, Lua.RegistryIndex, key);
        else Lua.PushNil(lua);
    }
}
