using Scripting.Native;

namespace Scripting;

/// <summary>Something that lives in Lua and is kept alive from here: a table or a function.</summary>
/// <remarks>
/// One thing in Lua is one reference here, so references compare as the things do. A forgotten reference is released by
/// the collector. <see cref="Dispose"/> does so earlier, once everybody who was handed the reference has called it.
/// </remarks>
public abstract class LuaReference : IDisposable
{
    private readonly nint identity;
    private int key;
    private int holders;

    private protected LuaReference(LuaState state, nint identity, int key) => (State, this.identity, this.key) = (state, identity, key);

    ~LuaReference() => State.References.Abandon(identity, key);

    /// <summary>False once it is released or its state is closed: then reads give their defaults and calls do nothing.</summary>
    public bool IsAlive => key != 0 && State.IsOpen;

    internal LuaState State { get; }

    /// <summary>Where Lua has it, as long as this is alive.</summary>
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
