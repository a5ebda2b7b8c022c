using System.Runtime.CompilerServices;
using Scripting.Native;

namespace Scripting.Binding;

/// <summary>How Lua comes from an object to its members.</summary>
/// <remarks>
/// There are two ways. Lua looks in a table of methods by itself, and asks C# only for what is not there; or it asks C# for
/// everything at once. The one is faster for methods, the other for fields and properties. Scripts mostly call the objects of a
/// type, or mostly read them: so a type begins with the table, and changes whenever the other way would have been faster too often.
/// </remarks>
internal static unsafe class Members
{
    // What the functions that Lua asks have at hand, by upvalue.
    public const int Accessors = 1;
    public const int Owner = 2;
    public const int Methods = 3;
    private const int Cache = 4;
    private const int Metatable = 5;
    private const int Count = 6;

    // Behind the table a read loses little, without it a method loses much. A change costs as much as a hundred such reads.
    private const int ManyReads = 2000;
    private const int ManyMethods = 10;

    private const string Index = "__index";
    private const string AskAtOnce = "__askAtOnce";

    /// <summary>Gives the objects with a metatable both ways. All numbers are places on the stack.</summary>
    public static void Open(nint lua, int metatable, int getters, string owner, int methods)
    {
        Texts.Push(lua, Frame.IsKnown ? AskAtOnce : Index);
        Push(lua, &Entries.Get, getters, owner, methods, metatable);
        Lua.RawSet(lua, metatable);
        // Behind the table only the frame tells which object is meant.
        if (!Frame.IsKnown) return;

        Lua.CreateTable(lua, 0, 2);
        Texts.Push(lua, Index);
        Push(lua, &Entries.GetValue, getters, owner, methods, metatable);
        Lua.RawSet(lua, -3);
        Shut(lua);
        Lua.SetMetatable(lua, methods);

        Texts.Push(lua, Index);
        Lua.PushValue(lua, methods);
        Lua.RawSet(lua, metatable);
    }

    /// <summary>Keeps the metatable on top of the stack from scripts, and with it the functions that only Lua itself may call.</summary>
    public static void Shut(nint lua)
    {
        Texts.Push(lua, "__metatable");
        Lua.PushBoolean(lua, 0);
        Lua.RawSet(lua, -3);
    }

    /// <summary>Pushes a function that reads or writes members, with what it needs.</summary>
    /// <param name="lua">The thread of Lua to push to.</param>
    /// <param name="entry">One of <see cref="Entries"/>.</param>
    /// <param name="accessors">Where on the stack the addresses of getters or setters are, by name.</param>
    /// <param name="owner">The path of the type or namespace.</param>
    /// <param name="methods">Where on the stack the methods are.</param>
    /// <param name="metatable">Where on the stack the metatable of the objects is.</param>
    public static void Push(nint lua, delegate* unmanaged[Cdecl]<nint, int> entry, int accessors, string owner, int methods, int metatable)
    {
        Lua.PushValue(lua, accessors);
        Texts.Push(lua, owner);
        Lua.PushValue(lua, methods);
        Lua.PushPointer(lua, (void*)LuaState.Of(lua).Accessors.Address);
        Lua.PushValue(lua, metatable);
        Lua.PushInteger(lua, 0);
        Lua.PushClosure(lua, entry, Count);
    }

    /// <summary>The code behind the field or property that is asked for; 0 when there is none of that name.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static nint FindAccessor(nint lua)
    {
        if (!Frame.IsKnown) return LookUpAccessor(lua);
        var upvalues = Frame.Upvalues(lua);
        nint table = upvalues[Accessors - 1].Address, name = Frame.Name(lua);
        var known = AccessorCache.PlaceOf(upvalues[Cache - 1].Address, table, name);
        return known->Name == name && known->Table == table && Frame.HasShortName(lua) ? known->Address : LookUpAccessor(lua);
    }

    /// <summary>The object whose table of methods Lua has looked in.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Handle* FindSelf(nint lua)
    {
        var asked = Frame.FindAsked(lua);
        if (asked == null) return null;
        return asked->Tag == Frame.Tag.UserData ? asked->UserData->Handle : FindInherited(lua, asked);
    }

    /// <summary>Lua has looked in the table before it asked.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static void CountRead(nint lua)
    {
        if (++Frame.Upvalues(lua)[Count - 1].Integer == ManyReads) LeaveTable(lua);
    }

    /// <summary>Lua has asked at once: pushes the method of that name, if there is one.</summary>
    public static bool TryPushMethod(nint lua)
    {
        if (Lua.TypeOf(lua, 1) != LuaType.UserData) return false;
        Lua.PushValue(lua, 2);
        if (Lua.RawGet(lua, Lua.Upvalue(Methods)) == LuaType.Nil) return false;
        if (Frame.IsKnown && ++Frame.Upvalues(lua)[Count - 1].Integer == ManyMethods) ReturnToTable(lua);
        return true;
    }

    /// <summary>A table of a script may inherit from an object. Goes the way from the one to the other, as Lua did.</summary>
    private static Handle* FindInherited(nint lua, Frame.Value* asked)
    {
        int top = Lua.Top(lua);
        Frame.PushCopy(lua, asked);
        while (Lua.TypeOf(lua, top + 1) == LuaType.Table && Lua.GetMetatable(lua, top + 1) != 0)
        {
            Texts.Push(lua, Index);
            Lua.RawGet(lua, -2);
            Lua.Copy(lua, -1, top + 1);
            Lua.SetTop(lua, top + 1);
        }

        var self = Handle.At(lua, top + 1);
        Lua.SetTop(lua, top);
        return self;
    }

    private static void ReturnToTable(nint lua)
    {
        Frame.Upvalues(lua)[Count - 1].Integer = 0;
        Texts.Push(lua, Index);
        Lua.PushValue(lua, Lua.Upvalue(Methods));
        Lua.RawSet(lua, Lua.Upvalue(Metatable));
    }

    private static void LeaveTable(nint lua)
    {
        Frame.Upvalues(lua)[Count - 1].Integer = 0;
        Texts.Push(lua, Index);
        Texts.Push(lua, AskAtOnce);
        Lua.RawGet(lua, Lua.Upvalue(Metatable));
        Lua.RawSet(lua, Lua.Upvalue(Metatable));
    }

    private static nint LookUpAccessor(nint lua)
    {
        if (Lua.Top(lua) < 2) throw new LuaArgumentException(0, "no member is named");
        Lua.PushValue(lua, 2);
        Lua.RawGet(lua, Lua.Upvalue(Accessors));
        nint address = (nint)Lua.ToUserData(lua, -1);
        Lua.Pop(lua, 1);
        if (address != 0 && Frame.IsKnown && Frame.HasShortName(lua))
        {
            var upvalues = Frame.Upvalues(lua);
            nint table = upvalues[Accessors - 1].Address, name = Frame.Name(lua);
            *AccessorCache.PlaceOf(upvalues[Cache - 1].Address, table, name) = new AccessorCache.Entry(table, name, address);
        }

        return address;
    }
}
