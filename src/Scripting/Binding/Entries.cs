using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Scripting.Native;

namespace Scripting.Binding;

/// <summary>The native entry points that Lua calls. They turn exceptions into Lua errors.</summary>
internal static unsafe class Entries
{
    /// <summary>Calls the bound C# function whose address is the first upvalue.</summary>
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
            // The third upvalue has the arguments that the method declares as not null.
            return Fail(lua, ArgumentErrors.Explain(lua, exception, (uint)Lua.ToInteger(lua, Lua.Upvalue(3), null)));
        }
    }

    /// <summary>Reads a member of an object, a class or a namespace: the <c>__index</c> metamethod.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int Get(nint lua)
    {
        try
        {
            nint getter = Members.FindAccessor(lua);
            return getter != 0
                ? ((delegate*<LuaCall, int>)getter)(new LuaCall(lua, Handle.At(lua, 1)))
                : LuaState.Of(lua).Types.GetOther(lua);
        }
        catch (Exception exception)
        {
            return Fail(lua, exception);
        }
    }

    /// <summary>Reads a field or property of an object, after Lua found no method of that name.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int GetValue(nint lua)
    {
        try
        {
            Members.CountRead(lua);
            nint getter = Members.FindAccessor(lua);
            return getter != 0
                ? ((delegate*<LuaCall, int>)getter)(new LuaCall(lua, Members.FindSelf(lua)))
                : LuaState.Of(lua).Types.GetOther(lua);
        }
        catch (Exception exception)
        {
            return Fail(lua, exception);
        }
    }

    /// <summary>Writes a field or property of an object or a class: the <c>__newindex</c> metamethod.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int Set(nint lua)
    {
        try
        {
            nint setter = Members.FindAccessor(lua);
            return setter != 0
                ? ((delegate*<LuaCall, int>)setter)(new LuaCall(lua, Handle.At(lua, 1)))
                : LuaState.Of(lua).Types.SetOther(lua);
        }
        catch (Exception exception)
        {
            return Fail(lua, ArgumentErrors.Explain(lua, exception, 1 << 3));
        }
    }

    /// <summary>The finalizer of an object's handle: frees its slot.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int Free(nint lua)
    {
        var handle = Handle.At(lua, 1);
        if (handle == null || handle->Kind != 0 || handle->Slot == 0) return 0;
        LuaState.Of(lua).Objects.Free(handle->Slot);
        *handle = Handle.Empty;
        return 0;
    }

    /// <summary>Reports an exception as a Lua error, which is raised after this C# frame has returned. Raising it here would skip the
    /// frame.</summary>
    private static int Fail(nint lua, Exception exception)
    {
        var argumentError = exception as LuaArgumentException;
        Lua.SetTop(lua, 0);
        // When the function returns, Lua closes this table. Its __close metamethod raises the error.
        Lua.CreateTable(lua, 2, 0);
        Texts.Push(lua, argumentError?.Message ?? ArgumentErrors.Describe(exception));
        Lua.RawSetAt(lua, 1, 1);
        Lua.PushInteger(lua, argumentError?.Place ?? 0);
        Lua.RawSetAt(lua, 1, 2);
        Lua.RawGetAt(lua, Lua.RegistryIndex, LuaState.Of(lua).FailureKey);
        Lua.SetMetatable(lua, 1);
        Lua.ToClose(lua, 1);
        return 0;
    }
}
