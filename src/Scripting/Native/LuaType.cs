/*
 * Numbers Lua's value types exactly as lua_type returns them, unconverted.
 */
namespace Scripting.Native;

internal enum LuaType
{
    None = -1,
    Nil = 0,
    Boolean = 1,
    Pointer = 2,
    Number = 3,
    Text = 4,
    Table = 5,
    Function = 6,
    UserData = 7,
    Thread = 8,
}
