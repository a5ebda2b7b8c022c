using Scripting.Native;

namespace Scripting;

/// <summary>A Lua table. Lists in it start at index 1.</summary>
public sealed class LuaTable : LuaReference
{
    internal LuaTable(LuaState state, nint identity, int key) : base(state, identity, key)
    {
    }

    /// <summary>The number of elements in the table's list, from index 1 on. Ignores <c>__len</c>.</summary>
    public int Length
    {
        get
        {
            if (!IsAlive) return 0;
            using var call = new ScriptCall(State);
            Push(State.Handle);
            return (int)Lua.RawLength(State.Handle, -1);
        }
    }

    /// <summary>Returns the value of a field; the default when there is none or it can't be converted to <typeparamref name="T"/>.</summary>
    public T? Get<T>(string key) => TryGetField(key, out T? value) ? value : default;

    public T Get<T>(string key, T missing) => TryGetField(key, out T? value) ? value! : missing;

    public T? Get<T>(int index) => TryGet(index, out T? value) ? value : default;

    public T Get<T>(int index, T missing) => TryGet(index, out T? value) ? value! : missing;

    /// <summary>Reads a field by a key of any type. Returns false when there is none or it can't be converted.</summary>
    public bool TryGet<T>(LuaValue key, out T? value)
    {
        value = default;
        if (!IsAlive) return false;
        using var call = new ScriptCall(State);
        Push(State.Handle);
        key.Push(State, State.Handle);
        Fields.Read(State);
        return Reader.TryRead(State, State.Handle, -1, out value);
    }

    /// <summary>
    /// Reads a field by its name: a fast path, since most keys are strings. Returns false when there is none or it can't be converted.
    /// </summary>
    private unsafe bool TryGetField<T>(string name, out T? value)
    {
        value = default;
        if (!IsAlive) return false;
        if (!Fields.TryFind(State, Address, name, out var found)) return TryGet(name, out value);
        if (found == null) return false;
        Frame.PushCopy(State.Handle, *found);
        bool isFitting = Reader.TryRead(State, State.Handle, -1, out value);
        Lua.Pop(State.Handle, 1);
        return isFitting;
    }

    public void Set(LuaValue key, LuaValue value)
    {
        if (!IsAlive) return;
        using var call = new ScriptCall(State);
        Push(State.Handle);
        key.Push(State, State.Handle);
        value.Push(State, State.Handle);
        Fields.Write(State);
    }

    /// <summary>Sets a field to a new table and returns that table.</summary>
    public LuaTable AddTable(LuaValue key)
    {
        if (!IsAlive) return this;
        using var call = new ScriptCall(State);
        Lua.CreateTable(State.Handle, 0, 0);
        var table = State.References.Get<LuaTable>(State.Handle, -1);
        Set(key, table);
        return table;
    }

    /// <summary>Returns a new table with the same fields and the same metatable. Tables in the fields are shared with it.</summary>
    public LuaTable Copy()
    {
        if (!IsAlive) return this;
        using var call = new ScriptCall(State);
        nint lua = State.Handle;
        Push(lua);
        int source = Lua.Top(lua), copy = source + 1;
        Lua.CreateTable(lua, 0, 0);
        Lua.PushNil(lua);
        while (Lua.Next(lua, source) != 0)
        {
            Lua.PushValue(lua, -2);
            Lua.Rotate(lua, -2, 1);
            Lua.RawSet(lua, copy);
        }

        if (Lua.GetMetatable(lua, source) != 0) Lua.SetMetatable(lua, copy);
        return State.References.Get<LuaTable>(lua, copy);
    }

    /// <summary>Returns a snapshot of all keys and values, in the table's own order.</summary>
    public List<KeyValuePair<object, object?>> Pairs()
    {
        var pairs = new List<KeyValuePair<object, object?>>();
        if (!IsAlive) return pairs;
        using var call = new ScriptCall(State);
        nint lua = State.Handle;
        Push(lua);
        int table = Lua.Top(lua);
        Lua.PushNil(lua);
        while (Lua.Next(lua, table) != 0)
        {
            pairs.Add(new(Reader.Get(State, lua, -2)!, Reader.Get(State, lua, -1)));
            Lua.Pop(lua, 1);
        }

        return pairs;
    }

    /// <summary>Calls a method of the table, with the table itself as first argument: <c>table:name(…)</c>. Does nothing when there is none.</summary>
    public void Call(string name, params ReadOnlySpan<LuaValue> arguments)
    {
        if (!IsAlive) return;
        using var call = new ScriptCall(State);
        if (PushMethod(name)) call.Run(arguments, 0);
    }

    /// <inheritdoc cref="Call"/>
    /// <returns>The first result, or the default.</returns>
    public T? Call<T>(string name, params ReadOnlySpan<LuaValue> arguments)
    {
        if (!IsAlive) return default;
        using var call = new ScriptCall(State);
        return PushMethod(name) && call.Run(arguments, 1) ? call.Result<T>() : default;
    }

    /// <summary>Pushes a method of the table, and the table as its first argument. False when there is none.</summary>
    private unsafe bool PushMethod(string name)
    {
        nint lua = State.Handle;
        if (Fields.TryFind(State, Address, name, out var found))
        {
            if (found == null) return false;
            Frame.PushCopy(lua, *found);
            Push(lua);
            return true;
        }

        Push(lua);
        State.Names.Push(lua, name);
        Fields.Read(State);
        Lua.Rotate(lua, -2, 1);
        return Lua.TypeOf(lua, -2) != LuaType.Nil;
    }
}
