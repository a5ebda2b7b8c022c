namespace Engine.Platform;

/// <summary>The log of everything. May be called from any thread.</summary>
public static class Log
{
    /// <summary>Hears every line: its text, a stack trace where there is one, and its level. May come from any thread.</summary>
    public static event Action<LogEntry>? Written;

    public static void Info(string message) => Write(LogLevel.Log, message, null);

    public static void Warning(string message) => Write(LogLevel.Warning, message, null);

    public static void Error(string message) => Write(LogLevel.Error, message, Environment.StackTrace);

    /// <summary>Reports a failure that was caught, with the object in whose code it happened.</summary>
    public static void Exception(Exception exception, EngineObject? source = null)
    {
        string origin = source is null ? "" : $" in {source}";
        Write(LogLevel.Exception, $"{exception.GetType().Name}{origin}: {exception.Message}", exception.StackTrace);
    }

    private static void Write(LogLevel level, string message, string? stackTrace)
    {
        var entry = new LogEntry(message, stackTrace ?? "", level);
        if (Written is { } listeners) listeners(entry);
        else Console.Error.WriteLine($"{level}: {message}");
    }
}
