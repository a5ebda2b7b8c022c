using System.Runtime.InteropServices;
using System.Text;

namespace Scripting.Native;

/// <summary>Opens the standard libraries of Lua that scripts may use. The prelude removes their functions for files and processes.</summary>
internal static unsafe class StandardLibraries
{
    public static readonly nint Library = NativeLibrary.Load("lua54", typeof(Lua).Assembly, null);

    public static void Open(nint lua)
    {
        foreach (string name in (ReadOnlySpan<string>)["base", "coroutine", "table", "string", "utf8", "math", "os"])
            Open(lua, name, isGlobal: true);
    }

    /// <summary>Pushes the debug library, which is available to the prelude only.</summary>
    public static void PushDebug(nint lua) => Open(lua, "debug", isGlobal: false);

    private static void Open(nint lua, string name, bool isGlobal)
    {
        fixed (byte* key = Encoding.UTF8.GetBytes(name == "base" ? "_G\0" : name + "\0"))
            Lua.Open(lua, key, NativeLibrary.GetExport(Library, "luaopen_" + name), isGlobal ? 1 : 0);
        if (isGlobal) Lua.Pop(lua, 1);
    }
}
