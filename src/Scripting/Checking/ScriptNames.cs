namespace Scripting.Checking;

/// <summary>A place where a script reads or sets a field.</summary>
internal readonly record struct NameUse(Value Owner, string Name, string File, int Line);

/// <summary>The names that scripts use and define, collected to find undefined and unread ones.</summary>
internal sealed class ScriptNames
{
    /// <summary>The globals that scripts set.</summary>
    public HashSet<string> Globals { get; } = [];

    public List<NameUse> Uses { get; } = [];

    /// <summary>The names of all globals and fields that scripts read, even from unknown tables.</summary>
    public HashSet<string> Reads { get; } = [];

    /// <summary>The fields that scripts set in the tables that they create.</summary>
    public List<NameUse> Fields { get; } = [];

    /// <summary>All string constants in scripts, names included, with the files that contain them.</summary>
    public Dictionary<string, HashSet<string>> Texts { get; } = [];

    /// <summary>The table that each script returns, by its file; null when none is known.</summary>
    public Dictionary<string, TableValue?> Modules { get; } = [];

    /// <summary>The scripts without a return statement that has a value.</summary>
    public HashSet<string> WithoutResult { get; } = [];

    /// <summary>The names that scripts add to the tables of other modules; null for a name that is computed.</summary>
    public HashSet<(string Module, string? Name)> Additions { get; } = [];

    /// <summary>The calls of <c>require</c>: the argument, the path of the script that it names, and the position of the call.</summary>
    public List<(string Name, string Path, string File, int Line)> Requests { get; } = [];
}
