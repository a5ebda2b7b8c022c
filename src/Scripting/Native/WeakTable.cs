namespace Scripting.Native;

/// <summary>A table that doesn't keep alive what is in it.</summary>
internal static class WeakTable
{
    /// <summary>Gives its key in the registry.</summary>
    /// <param name="lua">The thread of Lua to make it with.</param>
    /// <param name="mode">"k" for the keys, "v" for the values.</param>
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
