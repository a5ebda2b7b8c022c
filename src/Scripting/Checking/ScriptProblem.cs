namespace Scripting.Checking;

/// <summary>A table field that a script sets.</summary>
/// <param name="Owner">The path to the table, such as "skills.heron".</param>
public readonly record struct TableField(string File, int Line, string Owner, string Name);

/// <summary>An error in a script.</summary>
public readonly record struct ScriptProblem(string File, int Line, string Message)
{
    public override string ToString() => $"{File}:{Line}: {Message}";
}
