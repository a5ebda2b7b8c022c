using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Scripting.Native;

namespace Scripting.Binding;

/// <summary>The functions that Lua itself calls. They keep exceptions from passing into Lua.</summary>
internal static unsafe class Entries
{
    /// <summary>Calls the bound function whose address is the first upvalue.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int Call(nint lua)
    {
        try
        {
            return ((delegate*<LuaCall, int>)Lua.ToUserData(lua, Lua.Upvalue(1)))(new LuaCall(lua));
        }
        catch (Exception exception)
        {
            return Fail(lua, exception);
        }
    }

    /// <summary>Reads a member: the first upvalue holds methods as they are, and the getters of fields and properties as addresses.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int Get(nint lua)
    {
        try
        {
            Lua.PushValue(lua, 2);
            switch (Lua.RawGet(lua, Lua.Upvalue(1)))
            {
                case LuaType.Pointer: return ((delegate*<LuaCall, int>)Lua.ToUserData(lua, 3))(new LuaCall(lua));
                case LuaType.Nil: return LuaState.Of(lua).Types.GetUnknown(lua);
                default: return 1;
            }
        }
        catch (Exception exception)
        {
            return Fail(lua, exception);
        }
    }

    /// <summary>Writes a member through the setter whose address the first upvalue holds.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int Set(nint lua)
    {
        try
        {
            Lua.PushValue(lua, 2);
            if (Lua.RawGet(lua, Lua.Upvalue(1)) != LuaType.Pointer) return LuaState.Of(lua).Types.SetUnknown(lua);
            return ((delegate*<LuaCall, int>)Lua.ToUserData(lua, 4))(new LuaCall(lua));
        }
        catch (Exception exception)
        {
            return Fail(lua, exception);
        }
    }

    /// <summary>Lua has thrown the handle of an object away.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int Free(nint lua)
    {
        LuaState.Of(lua).Objects.Free(((Handle*)Lua.ToUserData(lua, 1))->Slot);
        return 0;
    }

    /// <summary>
    /// Leaves a failure behind as a value to be closed, and returns: Lua closes it once this frame is gone, and that
    /// raises the error. To raise it here would jump over the frames of C#.
    /// </summary>
    private static int Fail(nint lua, Exception exception)
    {
        var mistake = exception as LuaArgumentException;
        Lua.SetTop(lua, 0);
        Lua.CreateTable(lua, 2, 0);
        Texts.Push(lua, mistake is null ? $"{exception.GetType().Name}: {exception.Message}\n{exception.StackTrace}" : mistake.Message);
        Lua.RawSetAt(lua, 1, 1);
        Lua.PushInteger(lua, mistake?.Place ?? 0);
        Lua.RawSetAt(lua, 1, 2);
        Lua.RawGetAt(lua, Lua.RegistryIndex, LuaState.Of(lua).FailureKey);
        Lua.SetMetatable(lua, 1);
        Lua.ToClose(lua, 1);
        return 0;
    }
}
