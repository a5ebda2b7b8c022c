using System.Runtime.InteropServices;

namespace Scripting.Native;

/// <summary>The C interface of Lua 5.4, as far as it is used here.</summary>
/// <remarks>
/// A Lua error is a long jump to the protected call, and must not skip C# frames. So C# calls only functions that can't fail with the
/// given arguments, or <see cref="ProtectedCall"/>. Short functions suppress the GC transition, which would cost more than the call itself.
/// They must never start Lua's collector, whose finalizers may be C#.
/// </remarks>
internal static unsafe class Lua
{
    private const string Library = "lua54";

    public const int MultipleResults = -1;
    public const int RegistryIndex = -1_001_000;
    public const int GlobalsKey = 2;
    public const int CountHook = 8;

    public static int Upvalue(int number) => RegistryIndex - number;

    public static int Absolute(nint lua, int index) => index is > 0 or <= RegistryIndex ? index : Top(lua) + index + 1;

    public static void Pop(nint lua, int count) => SetTop(lua, -count - 1);

    // ---- Reading, and pushing without allocation -------------------------------------------------------------

    [DllImport(Library, EntryPoint = "lua_gettop"), SuppressGCTransition]
    public static extern int Top(nint lua);

    [DllImport(Library, EntryPoint = "lua_settop"), SuppressGCTransition]
    public static extern void SetTop(nint lua, int index);

    [DllImport(Library, EntryPoint = "lua_pushvalue"), SuppressGCTransition]
    public static extern void PushValue(nint lua, int index);

    [DllImport(Library, EntryPoint = "lua_rotate"), SuppressGCTransition]
    public static extern void Rotate(nint lua, int index, int places);

    [DllImport(Library, EntryPoint = "lua_copy"), SuppressGCTransition]
    public static extern void Copy(nint lua, int from, int to);

    [DllImport(Library, EntryPoint = "lua_type"), SuppressGCTransition]
    public static extern LuaType TypeOf(nint lua, int index);

    [DllImport(Library, EntryPoint = "lua_isinteger"), SuppressGCTransition]
    public static extern int IsInteger(nint lua, int index);

    [DllImport(Library, EntryPoint = "lua_tonumberx"), SuppressGCTransition]
    public static extern double ToNumber(nint lua, int index, int* isNumber);

    [DllImport(Library, EntryPoint = "lua_tointegerx"), SuppressGCTransition]
    public static extern long ToInteger(nint lua, int index, int* isInteger);

    [DllImport(Library, EntryPoint = "lua_toboolean"), SuppressGCTransition]
    public static extern int ToBoolean(nint lua, int index);

    /// <summary>
    /// Returns the text of a string. Only for values that are strings already: a number would be converted to one, which allocates.
    /// </summary>
    [DllImport(Library, EntryPoint = "lua_tolstring"), SuppressGCTransition]
    public static extern byte* ToText(nint lua, int index, nint* length);

    [DllImport(Library, EntryPoint = "lua_touserdata"), SuppressGCTransition]
    public static extern void* ToUserData(nint lua, int index);

    [DllImport(Library, EntryPoint = "lua_tothread"), SuppressGCTransition]
    public static extern nint ToThread(nint lua, int index);

    [DllImport(Library, EntryPoint = "lua_topointer"), SuppressGCTransition]
    public static extern nint ToPointer(nint lua, int index);

    [DllImport(Library, EntryPoint = "lua_rawlen"), SuppressGCTransition]
    public static extern ulong RawLength(nint lua, int index);

    [DllImport(Library, EntryPoint = "lua_rawget"), SuppressGCTransition]
    public static extern LuaType RawGet(nint lua, int index);

    [DllImport(Library, EntryPoint = "lua_rawgeti"), SuppressGCTransition]
    public static extern LuaType RawGetAt(nint lua, int index, long key);

    [DllImport(Library, EntryPoint = "lua_getmetatable"), SuppressGCTransition]
    public static extern int GetMetatable(nint lua, int index);

    [DllImport(Library, EntryPoint = "lua_pushnil"), SuppressGCTransition]
    public static extern void PushNil(nint lua);

    [DllImport(Library, EntryPoint = "lua_pushnumber"), SuppressGCTransition]
    public static extern void PushNumber(nint lua, double value);

    [DllImport(Library, EntryPoint = "lua_pushinteger"), SuppressGCTransition]
    public static extern void PushInteger(nint lua, long value);

    [DllImport(Library, EntryPoint = "lua_pushboolean"), SuppressGCTransition]
    public static extern void PushBoolean(nint lua, int value);

    [DllImport(Library, EntryPoint = "lua_pushlightuserdata"), SuppressGCTransition]
    public static extern void PushPointer(nint lua, void* value);

    // ---- Functions that may allocate, run the collector or run scripts ----------------------------------------

    [DllImport(Library, EntryPoint = "lua_newstate")]
    public static extern nint NewState(nint allocator, nint data);

    [DllImport(Library, EntryPoint = "lua_checkstack")]
    public static extern int CheckStack(nint lua, int count);

    [DllImport(Library, EntryPoint = "lua_pushlstring")]
    public static extern byte* PushText(nint lua, byte* text, nint length);

    [DllImport(Library, EntryPoint = "lua_pushcclosure")]
    public static extern void PushClosure(nint lua, delegate* unmanaged[Cdecl]<nint, int> function, int upvalues);

    [DllImport(Library, EntryPoint = "lua_createtable")]
    public static extern void CreateTable(nint lua, int places, int fields);

    [DllImport(Library, EntryPoint = "lua_newuserdatauv")]
    public static extern void* NewUserData(nint lua, nint size, int userValues);

    [DllImport(Library, EntryPoint = "lua_newthread")]
    public static extern nint NewThread(nint lua);

    /// <summary>Sets a table field without metamethods, and pops its key and value. The key must be neither nil nor NaN.</summary>
    [DllImport(Library, EntryPoint = "lua_rawset")]
    public static extern void RawSet(nint lua, int index);

    [DllImport(Library, EntryPoint = "lua_rawseti")]
    public static extern void RawSetAt(nint lua, int index, long key);

    [DllImport(Library, EntryPoint = "lua_setmetatable")]
    public static extern int SetMetatable(nint lua, int index);

    /// <summary>
    /// Iterates over a table: replaces the key on top of the stack by the next key and its value. After the last one, pops the key and returns 0.
    /// The key must exist in the table, or be nil to begin.
    /// </summary>
    [DllImport(Library, EntryPoint = "lua_next")]
    public static extern int Next(nint lua, int index);

    /// <summary>Marks a value to be closed when the running function returns. It must have a <c>__close</c> metamethod.</summary>
    [DllImport(Library, EntryPoint = "lua_toclose")]
    public static extern void ToClose(nint lua, int index);

    [DllImport(Library, EntryPoint = "lua_xmove")]
    public static extern void Move(nint from, nint to, int count);

    [DllImport(Library, EntryPoint = "lua_gc")]
    public static extern int Collect(nint lua, int option, int argument, int second, int third);

    [DllImport(Library, EntryPoint = "luaL_ref")]
    public static extern int Reference(nint lua, int table);

    [DllImport(Library, EntryPoint = "luaL_unref")]
    public static extern void Release(nint lua, int table, int reference);

    [DllImport(Library, EntryPoint = "luaL_loadbufferx")]
    public static extern int Load(nint lua, byte* chunk, nint length, byte* name, byte* mode);

    [DllImport(Library, EntryPoint = "lua_dump")]
    public static extern int Dump(nint lua, delegate* unmanaged[Cdecl]<nint, byte*, nint, nint, int> writer, nint data, int strip);

    [DllImport(Library, EntryPoint = "luaL_traceback")]
    public static extern void Traceback(nint lua, nint of, byte* message, int level);

    [DllImport(Library, EntryPoint = "lua_sethook")]
    public static extern void SetHook(nint lua, delegate* unmanaged[Cdecl]<nint, nint, void> hook, int mask, int count);

    [DllImport(Library, EntryPoint = "lua_resume")]
    public static extern int Resume(nint thread, nint from, int arguments, int* results);

    [DllImport(Library, EntryPoint = "lua_closethread")]
    public static extern int CloseThread(nint thread, nint from);

    [DllImport(Library, EntryPoint = "lua_pcallk")]
    private static extern int ProtectedCall(nint lua, int arguments, int results, int handler, nint context, nint continuation);

    public static int ProtectedCall(nint lua, int arguments, int results, int handler) =>
        ProtectedCall(lua, arguments, results, handler, 0, 0);

    // ---- Standard libraries ----------------------------------------------------------------------------------

    [DllImport(Library, EntryPoint = "luaL_requiref")]
    public static extern void Open(nint lua, byte* name, nint opener, int global);
}
