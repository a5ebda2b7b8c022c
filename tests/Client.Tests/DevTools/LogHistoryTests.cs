/*
 * Feeds a log history with warnings, errors and an exception, and checks what it shows, counts and
 * writes as text under two filters, the second of which is set after most entries were added.
 */
using KX.DevTools;

namespace Client.Tests.DevTools;

public sealed class LogHistoryTests
{
    [Fact]
    public void Log_history_lists_entries_that_pass_the_filter_with_equal_ones_collapsed_on_request()
    {
        var log = new LogHistory { Filter = new LogFilter(Collapses: true, Infos: false, Warnings: false, Errors: true, Fatals: false) };
        log.Add(new LogEntry("slow", "", LogLevel.Warning));
        log.Add(new LogEntry("a.lua:1: broken\nstack traceback:\n\ta.lua:1: in main", "at C#", LogLevel.Error));
        log.Add(new LogEntry("other", "", LogLevel.Exception));
        log.Add(new LogEntry("a.lua:1: broken\nstack traceback:\n\ta.lua:1: in main", "at C#", LogLevel.Error));
        // The exception passes although Fatals is off, because it counts as an error. The message
        // is cut at its first line break, and the rest is shown as the stack trace in place of "at
        // C#".
        Assert.Equal([("a.lua:1: broken", "stack traceback:\n\ta.lua:1: in main", 2), ("other", "", 1)], log.Shown.Select(static record => (record.message, record.stackTrace, record.Count)));
        // Counts ignore the filter and the collapsing: the hidden warning counts, and two errors
        // plus the exception make 3.
        Assert.Equal((0, 1, 3), (log.Count(LogSeverity.Info), log.Count(LogSeverity.Warning), log.Count(LogSeverity.Error)));
        Assert.Equal("a.lua:1: broken\nother\na.lua:1: broken\n", log.ToText());

        log.Filter = new LogFilter(Collapses: false, Infos: true, Warnings: true, Errors: true, Fatals: false);
        log.Add(new LogEntry("slow", "", LogLevel.Warning));
        Assert.Equal(["slow", "a.lua:1: broken", "other", "a.lua:1: broken", "slow"], log.Shown.Select(static record => record.message));
    }
}
