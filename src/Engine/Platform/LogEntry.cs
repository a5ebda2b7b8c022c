namespace Engine.Platform;

/// <summary>One line of the log.</summary>
/// <param name="Message">The text, behind its tag where it has one.</param>
/// <param name="StackTrace">Where it was written, for errors; otherwise empty.</param>
/// <param name="Level">How much it matters.</param>
public readonly record struct LogEntry(string Message, string StackTrace, LogLevel Level);
