using KX.Core;

namespace KX.Const;

/// <summary>Where the scripts lie.</summary>
public static class LuaConst
{
    /// <summary>The folders below <see cref="luaScriptDir"/> that scripts are looked for in, in this order.</summary>
    public static readonly string[] searchPaths = ["", "share/"];

    /// <summary>The scripts of the version that is installed.</summary>
    public static string luaScriptDir => $"{Folders.Lasting}/{ClientBuild.ResourceKind}/lua/";
}
