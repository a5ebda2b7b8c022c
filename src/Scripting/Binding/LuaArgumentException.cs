namespace Scripting.Binding;

/// <summary>An error that a script caused, such as an invalid argument. Reported with the script's line, and without a C# stack trace.</summary>
public sealed class LuaArgumentException(int place, string message) : Exception(message)
{
    /// <summary>The index of the argument on the stack; 0 when the error is not about a single argument.</summary>
    public int Place { get; } = place;
}
