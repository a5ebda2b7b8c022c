using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Scripting.Native;

namespace Scripting.Binding;

/// <summary>The functions that Lua itself calls. They keep exceptions from passing into Lua.</summary>
internal static unsafe class Entries
{
    private const int CacheUpvalue = 3;

    /// <summary>Calls the bound function whose address is the first upvalue.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int Call(nint lua)
    {
        try
        {
            nint address = Frame.IsKnown ? Frame.Upvalues(lua)->Address : (nint)Lua.ToUserData(lua, Lua.Upvalue(1));
            return ((delegate*<LuaCall, int>)address)(new LuaCall(lua, Handle.At(lua, 1)));
        }
        catch (Exception exception)
        {
            return Fail(lua, exception);
        }
    }

    /// <summary>Reads a field or property, whose getter the first upvalue has by name.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int Get(nint lua)
    {
        try
        {
            if (!Frame.IsKnown) return LookUpGetter(lua);
            var upvalues = Frame.Upvalues(lua);
            nint table = upvalues[0].Address, name = Frame.Name(lua);
            var known = AccessorCache.PlaceOf(upvalues[CacheUpvalue].Address, table, name);
            return known->Name == name && known->Table == table && Frame.HasShortName(lua)
                ? ((delegate*<LuaCall, int>)known->Address)(new LuaCall(lua, Frame.FindSelf(lua)))
                : LookUpGetter(lua);
        }
        catch (Exception exception)
        {
            return Fail(lua, exception);
        }
    }

    /// <summary>Writes a field or property, whose setter the first upvalue has by name.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int Set(nint lua)
    {
        try
        {
            if (!Frame.IsKnown) return LookUpSetter(lua);
            var upvalues = Frame.Upvalues(lua);
            nint table = upvalues[0].Address, name = Frame.Name(lua);
            var known = AccessorCache.PlaceOf(upvalues[CacheUpvalue].Address, table, name);
            return known->Name == name && known->Table == table && Frame.HasShortName(lua)
                ? ((delegate*<LuaCall, int>)known->Address)(new LuaCall(lua, Handle.At(lua, 1)))
                : LookUpSetter(lua);
        }
        catch (Exception exception)
        {
            return Fail(lua, exception);
        }
    }

    /// <summary>Pushes <see cref="Get"/> or <see cref="Set"/> with what it needs.</summary>
    /// <param name="lua">The thread of Lua to push to.</param>
    /// <param name="entry">Which of the two.</param>
    /// <param name="accessors">Where on the stack the addresses of the accessors are, by name.</param>
    /// <param name="owner">The path of the type or namespace.</param>
    /// <param name="methods">Where on the stack the methods are.</param>
    public static void Push(nint lua, delegate* unmanaged[Cdecl]<nint, int> entry, int accessors, string owner, int methods)
    {
        Lua.PushValue(lua, accessors);
        Texts.Push(lua, owner);
        Lua.PushValue(lua, methods);
        Lua.PushPointer(lua, (void*)LuaState.Of(lua).Accessors.Address);
        Lua.PushClosure(lua, entry, CacheUpvalue + 1);
    }

    /// <summary>Lua has thrown the handle of an object away.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int Free(nint lua)
    {
        var handle = (Handle*)Lua.ToUserData(lua, 1);
        LuaState.Of(lua).Objects.Free(handle->Slot);
        *handle = Handle.OfNothing;
        return 0;
    }

    private static int LookUpGetter(nint lua) => LookUpAccessor(lua) is not 0 and var getter
        ? ((delegate*<LuaCall, int>)getter)(new LuaCall(lua, Frame.IsKnown ? Frame.FindSelf(lua) : Handle.At(lua, 1)))
        : LuaState.Of(lua).Types.GetOther(lua);

    private static int LookUpSetter(nint lua) => LookUpAccessor(lua) is not 0 and var setter
        ? ((delegate*<LuaCall, int>)setter)(new LuaCall(lua, Handle.At(lua, 1)))
        : LuaState.Of(lua).Types.SetOther(lua);

    private static nint LookUpAccessor(nint lua)
    {
        Lua.PushValue(lua, 2);
        Lua.RawGet(lua, Lua.Upvalue(1));
        nint address = (nint)Lua.ToUserData(lua, -1);
        Lua.Pop(lua, 1);
        if (address != 0 && Frame.IsKnown && Frame.HasShortName(lua))
        {
            var upvalues = Frame.Upvalues(lua);
            nint table = upvalues[0].Address, name = Frame.Name(lua);
            *AccessorCache.PlaceOf(upvalues[CacheUpvalue].Address, table, name) = new AccessorCache.Entry(table, name, address);
        }

        return address;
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
