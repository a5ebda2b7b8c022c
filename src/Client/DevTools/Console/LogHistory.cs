using System.Runtime.InteropServices;

namespace KX.DevTools;

/// <summary>The severity of a log entry.</summary>
internal enum LogSeverity
{
    Info,
    Warning,
    Error,

    /// <summary>A failed assertion.</summary>
    Fatal,
}

/// <summary>A log entry with its number of occurrences. Entries with the same level, text and stack trace share a record.</summary>
internal sealed class LogRecord(LogEntry entry)
{
    public string message => entry.Message;

    public string stackTrace => entry.StackTrace;

    public LogSeverity Severity { get; } = entry.Level switch
    {
        LogLevel.Log => LogSeverity.Info,
        LogLevel.Warning => LogSeverity.Warning,
        LogLevel.Assertion => LogSeverity.Fatal,
        _ => LogSeverity.Error,
    };

    /// <summary>The first line of the message, for lists.</summary>
    public string FirstLine { get; } = entry.Message.Split('\n', 2)[0];

    /// <summary>The time of the first occurrence.</summary>
    public DateTime Time { get; } = DateTime.Now;

    public int Count { get; internal set; }
}

/// <summary>A filter for log entries.</summary>
/// <param name="Collapses">Whether repeated entries are shown only once, at the position of the first.</param>
internal readonly record struct LogFilter(bool Collapses, bool Infos, bool Warnings, bool Errors, bool Fatals)
{
    public bool Passes(LogRecord record) => record.Severity switch
    {
        LogSeverity.Info => Infos,
        LogSeverity.Warning => Warnings,
        LogSeverity.Error => Errors,
        _ => Fatals,
    };
}

/// <summary>The history of the log, in order of arrival. Equal entries share a record. Its length is not limited.</summary>
internal sealed class LogHistory
{
    private const string STACK_TRACEBACK = "\nstack traceback:";

    private readonly Dictionary<LogEntry, LogRecord> records = [];
    private readonly List<LogRecord> entries = [];
    private readonly List<LogRecord> shown = [];
    private readonly int[] counts = new int[4];

    public LogFilter Filter
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            shown.Clear();
            shown.AddRange((value.Collapses ? records.Values : (IEnumerable<LogRecord>)entries).Where(value.Passes));
        }
    }

    /// <summary>The records that pass the filter, once for each occurrence unless the filter collapses them.</summary>
    public IReadOnlyList<LogRecord> Shown => shown;

    public LogRecord? Last => entries.Count > 0 ? entries[^1] : null;

    /// <summary>The number of entries, with all repetitions.</summary>
    public int Total => entries.Count;

    public int Count(LogSeverity severity) => counts[(int)severity];

    public void Add(LogEntry entry)
    {
        entry = WithLuaTrace(entry);
        ref var record = ref CollectionsMarshal.GetValueRefOrAddDefault(records, entry, out _);
        record ??= new LogRecord(entry);
        record.Count++;
        counts[(int)record.Severity]++;
        entries.Add(record);
        if (Filter.Passes(record) && (record.Count == 1 || !Filter.Collapses)) shown.Add(record);
    }

    public void Clear()
    {
        records.Clear();
        entries.Clear();
        shown.Clear();
        Array.Clear(counts);
    }

    /// <summary>Returns the messages that pass the filter as text, in order of arrival. Repeated ones are included each time.</summary>
    public string ToText() => string.Concat(entries.Where(Filter.Passes).Select(static record => $"{record.message}\n"));

    /// <summary>
    /// Moves a Lua stack trace from the end of an entry's message to its stack trace. It replaces that of the program, which is less useful.
    /// </summary>
    private static LogEntry WithLuaTrace(in LogEntry entry) => entry.Message.IndexOf(STACK_TRACEBACK, StringComparison.Ordinal) is >= 0 and var at
        ? entry with { Message = entry.Message[..at], StackTrace = entry.Message[(at + 1)..] }
        : entry;
}
