namespace Scripting.Binding;

/// <summary>A script passed something that doesn't fit. It is told with the script's line, and without the stack in C#.</summary>
public sealed class LuaArgumentException(int place, string message) : Exception(message)
{
    /// <summary>The argument's place on the stack; 0 when it is not about one.</summary>
    public int Place { get; } = place;
}
