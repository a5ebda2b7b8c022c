using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Engine.Platform;

/// <summary>The log of the whole program. Thread-safe.</summary>
public static class Log
{
    private static readonly Lock writing = new();
    private static readonly LogDeduplication repeated = new();
    private static StreamWriter? file;

    /// <summary>Raised for every line on the thread that wrote it, also for repetitions that the console and the log file leave out.</summary>
    public static event Action<LogEntry>? Written;

    /// <summary>Raised on the main thread, for lines that the main thread writes.</summary>
    public static event Action<LogEntry>? WrittenByMainThread;

    /// <summary>Whether lines also go to the console.</summary>
    public static bool ToConsole { get; set; } = true;

    public static void Info(string message, string tag = "") => Write(LogLevel.Log, message, tag);

    public static void Warning(string message, string tag = "") => Write(LogLevel.Warning, message, tag);

    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void Error(string message, string tag = "")
    {
        // The stack trace begins at the caller.
        if (HasOutput) Write(LogLevel.Error, message, tag, new StackTrace(1, fNeedFileInfo: true).ToString());
    }

    /// <summary>Logs a caught exception, with the object in whose code it occurred.</summary>
    public static void Exception(Exception exception, [BareReference] EngineObject? source = null)
    {
        string origin = source is null ? "" : $" in {source}";
        string stackTrace = exception.InnerException is null ? exception.StackTrace ?? "" : exception.ToString();
        Write(LogLevel.Exception, $"{exception.GetType().Name}{origin}: {exception.Message}", "", stackTrace);
    }

    /// <summary>Starts writing to a log file too. The file of the last run is kept beside it, as "….last".</summary>
    public static void OpenFile(string path)
    {
        lock (writing)
        {
            CloseFile();
            try
            {
                if (File.Exists(path)) File.Move(path, path + ".last", overwrite: true);
                file = new StreamWriter(new FileStream(path, FileMode.Create, FileAccess.Write, FileShare.ReadWrite)) { AutoFlush = true };
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
            {
                PrintLine($"There will be no log file: {exception.Message}");
            }
        }
    }

    public static void CloseFile()
    {
        lock (writing)
        {
            file?.Dispose();
            file = null;
        }
    }

    private static bool HasOutput => ToConsole || file is not null || Written is not null || WrittenByMainThread is not null;

    private static void Write(LogLevel level, string message, string tag, string stackTrace = "")
    {
        if (!HasOutput) return;
        var entry = new LogEntry(tag.Length == 0 ? message : $"{tag}: {message}", stackTrace, level);
        lock (writing)
        {
            if (repeated.Take(entry.Message) is { } line)
            {
                if (ToConsole) WriteToConsole(entry with { Message = line });
                if (file is not null) WriteToFile(file, entry with { Message = line });
            }
        }

        Raise(Written, entry);
        if (MainThread.IsCurrent) Raise(WrittenByMainThread, entry);
    }

    private static void WriteToConsole(in LogEntry entry)
    {
        PrintLine($"{entry.Level}: {entry.Message}");
        if (entry.Level == LogLevel.Exception) PrintLine(entry.StackTrace);
    }

    /// <summary>Prints a line to the console. Ignores errors: the output may lead to a file on a full disk, or to a closed terminal.</summary>
    private static void PrintLine(string line)
    {
        try
        {
            Console.Error.WriteLine(line);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // There is no other place to report it.
        }
    }

    private static void WriteToFile(StreamWriter to, in LogEntry entry)
    {
        try
        {
            to.WriteLine($"{DateTime.Now:HH:mm:ss.fff} {entry.Level}: {entry.Message}");
            if (entry.StackTrace.Length > 0) to.WriteLine(entry.StackTrace.TrimEnd());
        }
        catch (IOException exception)
        {
            // A full disk must not stop the game. The log can't report this itself.
            PrintLine($"The log file can't be written any more: {exception.Message}");
            file = null;
        }
    }

    private static void Raise(Action<LogEntry>? listeners, in LogEntry entry)
    {
        try
        {
            listeners?.Invoke(entry);
        }
        catch (Exception exception)
        {
            PrintLine($"A log handler failed: {exception}");
        }
    }
}
