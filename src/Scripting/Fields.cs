using Scripting.Native;

namespace Scripting;

/// <summary>
/// Reads and writes fields of Lua tables on the stack. Metamethods, which may run a script, are called in protected mode, so that no Lua
/// error reaches the caller.
/// </summary>
internal static unsafe class Fields
{
    /// <summary>Maximum length of an <c>__index</c> chain that is searched here. Longer ones are left to Lua, which detects cycles.</summary>
    private const int MaxGenerations = 20;

    /// <summary>
    /// Finds a field without a call into Lua, also in tables inherited through <c>__index</c>. Returns false if only Lua can find it, for
    /// example because the name isn't cached or <c>__index</c> is a function.
    /// </summary>
    /// <param name="value">Null when the field doesn't exist.</param>
    public static bool TryFind(LuaState state, nint table, string name, out Frame.Value* value)
    {
        state.CheckUse();
        value = null;
        nint key = state.Names.Find(name);
        if (key == 0 || !Frame.HasRoom(state.Handle, ScriptCall.RoomOnStack)) return false;

        var at = (Frame.TableData*)table;
        for (int i = 0; i < MaxGenerations; i++)
        {
            value = Frame.Field(at, key);
            if (value != null || at->Metatable == null) return true;
            var behind = Frame.Field(at->Metatable, state.IndexName);
            if (behind == null) return true;
            if (behind->Tag != Frame.Tag.Table) return false;
            at = behind->Table;
        }

        return false;
    }

    /// <summary>Replaces the key on top of the stack by its value in the table below it, which stays on the stack.</summary>
    public static void Read(LuaState state)
    {
        nint lua = state.Handle;
        int table = Lua.Top(lua) - 1, key = table + 1;
        Lua.PushValue(lua, key);
        if (Lua.TypeOf(lua, table) != LuaType.Table || (Lua.RawGet(lua, table) == LuaType.Nil && !Inherit(state, table)))
        {
            using var call = new ScriptCall(state);
            Lua.RawGetAt(lua, Lua.RegistryIndex, state.ReadKey);
            Lua.PushValue(lua, table);
            Lua.PushValue(lua, key);
            if (!call.Run([], 1)) Lua.PushNil(lua);
            Lua.Copy(lua, -1, key + 1);
        }

        Lua.Copy(lua, key + 1, key);
        Lua.SetTop(lua, key);
    }

    /// <summary>
    /// Looks up a missing field in the tables inherited through <c>__index</c>, and puts its value, or nil, on the stack above the key. Returns
    /// false if <c>__index</c> is a function or C# object, or the chain is too long.
    /// </summary>
    private static bool Inherit(LuaState state, int table)
    {
        nint lua = state.Handle;
        int key = table + 1, value = table + 2, heir = table + 3;
        Lua.PushValue(lua, table);
        for (int i = 0; i < MaxGenerations; i++)
        {
            if (Lua.GetMetatable(lua, heir) == 0) return true;
            state.Names.Push(lua, "__index");
            var behind = Lua.RawGet(lua, -2);
            if (behind != LuaType.Table) return behind == LuaType.Nil;
            Lua.PushValue(lua, key);
            bool isFound = Lua.RawGet(lua, -2) != LuaType.Nil;
            Lua.Copy(lua, -1, value);
            if (isFound) return true;
            Lua.Copy(lua, -2, heir);
            Lua.SetTop(lua, heir);
        }

        return false;
    }

    /// <summary>Pops key and value and sets them in the table below, which stays on the stack.</summary>
    public static void Write(LuaState state)
    {
        nint lua = state.Handle;
        int table = Lua.Top(lua) - 2;
        if (IsKey(lua, table + 1) && !HasMetatable(lua, table))
        {
            Lua.RawSet(lua, table);
            return;
        }

        using (var call = new ScriptCall(state))
        {
            Lua.RawGetAt(lua, Lua.RegistryIndex, state.WriteKey);
            for (int i = 0; i < 3; i++) Lua.PushValue(lua, table + i);
            call.Run([], 0);
        }

        Lua.SetTop(lua, table);
    }

    /// <summary>Whether a value can be a table key. Nil and NaN can't: setting them would raise an error outside of a protected call.</summary>
    public static bool IsKey(nint lua, int index) => Lua.TypeOf(lua, index) switch
    {
        LuaType.Nil => false,
        LuaType.Number => !double.IsNaN(Lua.ToNumber(lua, index, null)),
        _ => true,
    };

    private static bool HasMetatable(nint lua, int index)
    {
        if (Lua.GetMetatable(lua, index) == 0) return false;
        Lua.Pop(lua, 1);
        return true;
    }
}
