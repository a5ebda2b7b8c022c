namespace Scripting.Checking;

/// <summary>A mistake in a script.</summary>
public readonly record struct ScriptProblem(string File, int Line, string Message)
{
    public override string ToString() => $"{File}:{Line}: {Message}";
}
