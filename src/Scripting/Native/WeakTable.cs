namespace Scripting.Native;

/// <summary>Creates Lua tables with weak keys or values.</summary>
internal static class WeakTable
{
    /// <summary>Creates a table and returns its registry key.</summary>
    /// <param name="lua">The Lua thread to create it with.</param>
    /// <param name="mode">"k" for weak keys, "v" for weak values.</param>
    public static int Create(nint lua, string mode)
    {
        Lua.CreateTable(lua, 0, 0);
        Lua.CreateTable(lua, 0, 1);
        Texts.Push(lua, "__mode");
        Texts.Push(lua, mode);
        Lua.RawSet(lua, -3);
        Lua.SetMetatable(lua, -2);
        return Lua.Reference(lua, Lua.RegistryIndex);
    }
}
