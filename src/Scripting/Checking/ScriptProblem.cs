namespace Scripting.Checking;

/// <summary>A field of a table that a script writes.</summary>
/// <param name="File">The script.</param>
/// <param name="Line">Where in it.</param>
/// <param name="Owner">The names that lead to the table, such as "skills.heron".</param>
/// <param name="Name">What the field is called.</param>
public readonly record struct TableField(string File, int Line, string Owner, string Name);

/// <summary>A mistake in a script.</summary>
public readonly record struct ScriptProblem(string File, int Line, string Message)
{
    public override string ToString() => $"{File}:{Line}: {Message}";
}
