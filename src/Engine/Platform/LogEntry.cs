namespace Engine.Platform;

/// <summary>A line of the log.</summary>
/// <param name="Message">The text, with its tag in front if it has one.</param>
/// <param name="StackTrace">The stack trace of errors; otherwise empty.</param>
/// <param name="Level">The severity.</param>
public readonly record struct LogEntry(string Message, string StackTrace, LogLevel Level);
