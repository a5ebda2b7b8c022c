namespace Engine.Platform;

/// <summary>One line of the log.</summary>
public readonly record struct LogEntry(string Message, string StackTrace, LogLevel Level);
