namespace Scripting.Checking;

/// <summary>A name that a script reads in something.</summary>
internal readonly record struct NameUse(Value Owner, string Name, string File, int Line);

/// <summary>What all scripts together do with names.</summary>
internal sealed class ScriptNames
{
    /// <summary>The globals that scripts set.</summary>
    public HashSet<string> Globals { get; } = [];

    public List<NameUse> Uses { get; } = [];

    /// <summary>All names that scripts read, in whatever.</summary>
    public HashSet<string> Reads { get; } = [];

    /// <summary>What scripts put into the tables that they make.</summary>
    public List<NameUse> Fields { get; } = [];

    /// <summary>All texts in scripts, names among them, with the files that have them.</summary>
    public Dictionary<string, HashSet<string>> Texts { get; } = [];

    /// <summary>The table that each script returns, by its file; null when it returns something else.</summary>
    public Dictionary<string, TableValue?> Modules { get; } = [];

    /// <summary>What scripts put into the tables of others. A name that can't be told is null.</summary>
    public HashSet<(string Module, string? Name)> Additions { get; } = [];

    /// <summary>Where modules are required.</summary>
    public List<(string Name, string Path, string File, int Line)> Requests { get; } = [];
}
