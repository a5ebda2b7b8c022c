using Scripting.Native;

namespace Scripting;

/// <summary>Reads and writes fields of the tables on the stack. Where a metatable may run a script, that is a call that can't fail its caller.</summary>
internal static unsafe class Fields
{
    /// <summary>Tables that have their fields from one another may stand in a circle. Lua itself says so then.</summary>
    private const int MostGenerations = 20;

    /// <summary>Finds a field by a name that Lua was asked for before, also in the tables behind, without a single call of Lua. False when it takes one.</summary>
    /// <param name="value">Null for a field that is not there.</param>
    public static bool TryFind(LuaState state, nint table, string name, out Frame.Value* value)
    {
        state.CheckUse();
        value = null;
        nint key = state.Names.Find(name);
        if (key == 0 || !Frame.HasRoom(state.Handle, ScriptCall.RoomOnStack)) return false;

        var at = (Frame.TableData*)table;
        for (int i = 0; i < MostGenerations; i++)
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

    /// <summary>Replaces the key on top of the stack by its value in the table below, which stays.</summary>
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

    /// <summary>Looks for a field that a table lacks in the tables behind it, and puts its value on top of the key. False when a script decides what it is.</summary>
    private static bool Inherit(LuaState state, int table)
    {
        nint lua = state.Handle;
        int key = table + 1, value = table + 2, heir = table + 3;
        Lua.PushValue(lua, table);
        for (int i = 0; i < MostGenerations; i++)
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

    /// <summary>Takes key and value from the stack and sets them in the table below, which stays.</summary>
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

    /// <summary>Neither nil nor "not a number" can be a key; Lua says so itself inside a call.</summary>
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
