using Scripting.Native;

namespace Scripting;

/// <summary>Reads and writes fields of the tables on the stack. Where a metatable may run a script, that is a call that can't fail its caller.</summary>
internal static unsafe class Fields
{
    /// <summary>Replaces the key on top of the stack by its value in the table below, which stays.</summary>
    public static void Read(LuaState state)
    {
        nint lua = state.Handle;
        int table = Lua.Top(lua) - 1, key = table + 1;
        Lua.PushValue(lua, key);
        if (Lua.TypeOf(lua, table) != LuaType.Table || (Lua.RawGet(lua, table) == LuaType.Nil && HasMetatable(lua, table)))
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
