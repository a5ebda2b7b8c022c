using System.Runtime.CompilerServices;
using Scripting.Native;

namespace Scripting.Binding;

/// <summary>Looks up the members of C# objects for Lua.</summary>
/// <remarks>
/// Each type uses one of two strategies. If <c>__index</c> is the method table, Lua finds methods itself, and calls C# only for other names:
/// this is faster for methods. If <c>__index</c> is a C# function, it finds all members: this is faster for fields and properties. A type
/// begins with the table, and switches after many accesses for which the other strategy is faster.
/// </remarks>
internal static unsafe class Members
{
    // Upvalue indices of the look-up functions that Push creates. Accessors is the table of getters or setters.
    public const int Accessors = 1;
    public const int Owner = 2;
    public const int Methods = 3;
    private const int Cache = 4;
    private const int Metatable = 5;
    private const int Count = 6;

    // After ManyReads reads of fields and properties, __index of a type becomes a function. After ManyMethods method calls, it becomes the
    // method table again. Method calls are much slower without the table, reads only a little slower with it. A switch costs as much as a
    // hundred such reads.
    private const int ManyReads = 2000;
    private const int ManyMethods = 10;

    private const string Index = "__index";
    private const string AskAtOnce = "__askAtOnce";

    /// <summary>
    /// Sets the initial <c>__index</c> in the metatable of objects: the method table, or a function if Lua's memory layout is unknown. All
    /// numbers are stack indices.
    /// </summary>
    public static void AddLookUp(nint lua, int metatable, int getters, string owner, int methods)
    {
        Texts.Push(lua, Frame.IsKnown ? AskAtOnce : Index);
        Push(lua, &Entries.Get, getters, owner, methods, metatable);
        Lua.RawSet(lua, metatable);
        // With the table, only direct access to the stack frame tells which object is read.
        if (!Frame.IsKnown) return;

        Lua.CreateTable(lua, 0, 2);
        Texts.Push(lua, Index);
        Push(lua, &Entries.GetValue, getters, owner, methods, metatable);
        Lua.RawSet(lua, -3);
        ProtectMetatable(lua);
        Lua.SetMetatable(lua, methods);

        Texts.Push(lua, Index);
        Lua.PushValue(lua, methods);
        Lua.RawSet(lua, metatable);
    }

    /// <summary>
    /// Keeps scripts from reading or replacing the metatable on top of the stack: they could call its metamethods with wrong arguments.
    /// </summary>
    public static void ProtectMetatable(nint lua)
    {
        Texts.Push(lua, "__metatable");
        Lua.PushBoolean(lua, 0);
        Lua.RawSet(lua, -3);
    }

    /// <summary>Pushes a function that reads or writes members, with its upvalues.</summary>
    /// <param name="entry">One of <see cref="Entries"/>.</param>
    /// <param name="accessors">The stack index of the table with the addresses of getters or setters, by name.</param>
    /// <param name="owner">The path of the type or namespace.</param>
    /// <param name="methods">The stack index of the method table.</param>
    /// <param name="metatable">The stack index of the metatable whose <c>__index</c> switches between the method table and a function.</param>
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

    /// <summary>Returns the address of the getter or setter for the name that is looked up; 0 when there is none.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static nint FindAccessor(nint lua)
    {
        if (!Frame.IsKnown) return LookUpAccessor(lua);
        var upvalues = Frame.Upvalues(lua);
        nint table = upvalues[Accessors - 1].Address, name = Frame.Name(lua);
        var known = AccessorCache.FindEntry(upvalues[Cache - 1].Address, table, name);
        return known->Name == name && known->Table == table && Frame.HasShortName(lua) ? known->Address : LookUpAccessor(lua);
    }

    /// <summary>Returns the object whose field or property a script reads: Lua passes only its method table. Null when other code reads it.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Handle* FindSelf(nint lua)
    {
        var asked = Frame.FindReadObject(lua);
        if (asked == null) return null;
        return asked->Tag == Frame.Tag.UserData ? asked->UserData->Handle : FindInherited(lua, asked);
    }

    /// <summary>Counts a read of a field or property. After <see cref="ManyReads"/>, makes <c>__index</c> a function instead of a table.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static void CountRead(nint lua)
    {
        if (++Frame.Upvalues(lua)[Count - 1].Integer == ManyReads) LeaveTable(lua);
    }

    /// <summary>
    /// Pushes the method that a script looks up in an object. Returns false if there is none. Needed while <c>__index</c> is a function: after
    /// <see cref="ManyMethods"/> calls, it becomes the method table again.
    /// </summary>
    public static bool TryPushMethod(nint lua)
    {
        if (Lua.TypeOf(lua, 1) != LuaType.UserData) return false;
        Lua.PushValue(lua, 2);
        if (Lua.RawGet(lua, Lua.Upvalue(Methods)) == LuaType.Nil) return false;
        if (Frame.IsKnown && ++Frame.Upvalues(lua)[Count - 1].Integer == ManyMethods) ReturnToTable(lua);
        return true;
    }

    /// <summary>Returns the C# object from which a script's table inherits, along its <c>__index</c> chain.</summary>
    private static Handle* FindInherited(nint lua, Frame.Value* asked)
    {
        int top = Lua.Top(lua);
        Frame.PushCopy(lua, *asked);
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
        if (Lua.Top(lua) < 2) throw new LuaArgumentException(0, "the name of the member is missing");
        Lua.PushValue(lua, 2);
        Lua.RawGet(lua, Lua.Upvalue(Accessors));
        nint address = (nint)Lua.ToUserData(lua, -1);
        Lua.Pop(lua, 1);
        if (address != 0 && Frame.IsKnown && Frame.HasShortName(lua))
        {
            var upvalues = Frame.Upvalues(lua);
            nint table = upvalues[Accessors - 1].Address, name = Frame.Name(lua);
            *AccessorCache.FindEntry(upvalues[Cache - 1].Address, table, name) = new AccessorCache.Entry(table, name, address);
        }

        return address;
    }
}
