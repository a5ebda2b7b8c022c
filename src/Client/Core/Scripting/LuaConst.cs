using KX.Core;

namespace KX.Const;

/// <summary>The folders of the scripts, and those that scripts may not access.</summary>
public static class LuaConst
{
    /// <summary>The search paths for scripts, relative to <see cref="luaScriptDir"/>, in their order.</summary>
    public static readonly string[] searchPaths = ["", "share/"];

    /// <summary>Folders that scripts can't access, such as those with the program's code, the scripts, logs and running downloads.</summary>
    internal static readonly string[] closedFolders = ["client", ClientBuild.ResourceKind, "patch", "TMP", "log", "update", "kits"];

    /// <summary>The names of folders that scripts can read, but not write to, at any depth.</summary>
    internal static readonly string[] fixedFolders = ["bundles"];

    /// <summary>The folder of the installed scripts.</summary>
    public static string luaScriptDir => $"{Folders.Lasting}/{ClientBuild.ResourceKind}/lua/";
}
