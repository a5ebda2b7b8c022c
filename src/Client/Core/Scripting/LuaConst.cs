using KX.Core;

namespace KX.Const;

/// <summary>Where the scripts lie.</summary>
public static class LuaConst
{
    /// <summary>The folders below <see cref="luaScriptDir"/> that scripts are looked for in, in this order.</summary>
    public static readonly string[] searchPaths = ["", "share/"];

    /// <summary>Folders of the program that scripts can't look into: its code, the scripts themselves, downloads on their way, logs, and what stands in for the publisher.</summary>
    internal static readonly string[] closedFolders = ["client", ClientBuild.ResourceKind, "patch", "TMP", "log", "update", "kits"];

    /// <summary>Folders that scripts can't write to.</summary>
    internal static readonly string[] fixedFolders = ["bundles"];

    /// <summary>The scripts of the version that is installed.</summary>
    public static string luaScriptDir => $"{Folders.Lasting}/{ClientBuild.ResourceKind}/lua/";
}
