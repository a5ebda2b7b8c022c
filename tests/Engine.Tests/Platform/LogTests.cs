/*
 * Checks what the log passes to its handlers, the file and the console, and how secrets are masked
 * and repeated lines thinned out. Log is static: the constructor turns the console off and
 * subscribes Keep, which collects entries for the assertions, and Dispose reverts both. Dispose
 * also closes the log file before it deletes the folder that holds it.
 */
using System.Diagnostics;

namespace Engine.Tests.Platform;

public sealed class LogTests : IDisposable
{
    private readonly TemporaryFolder folder = new();
    private readonly List<LogEntry> entries = [];

    public LogTests()
    {
        Log.ToConsole = false;
        Log.Written += Keep;
    }

    public void Dispose()
    {
        Log.Written -= Keep;
        Log.ToConsole = true;
        Log.CloseFile();
        folder.Dispose();
    }

    [Fact]
    public void A_logged_error_has_the_stack_trace_of_its_caller()
    {
        Log.Error("no such thing", "Tests");
        Log.Info("all is well");
        Assert.Equal(("Tests: no such thing", LogLevel.Error), (entries[0].Message, entries[0].Level));
        // The first line of the trace must already be the caller, so the log's own frames may not
        // come first.
        Assert.Contains(nameof(A_logged_error_has_the_stack_trace_of_its_caller), entries[0].StackTrace.Split('\n')[0]);
        Assert.Equal(new LogEntry("all is well", "", LogLevel.Log), entries[1]);
    }

    [Fact]
    public void Log_lines_stay_complete_despite_concurrent_writers_and_a_failing_handler()
    {
        string path = Path.Combine(folder.Path, "log.txt");
        Log.OpenFile(path);
        Log.Written += Fail;
        Log.Info($"line 0 {new string('x', 200)}");
        Log.Written -= Fail;
        Parallel.For(1, 500, static i => Log.Info($"line {i} {new string('x', 200)}"));
        Log.CloseFile();

        string[] lines = File.ReadAllLines(path);
        Assert.Equal(500, lines.Length);
        Assert.All(lines, static line => Assert.Matches(@"^\d\d:\d\d:\d\d\.\d\d\d Log: line \d+ x{200}$", line));
    }

    /// <summary>The console may be a file on a full disk, or a terminal that was closed.</summary>
    [Fact]
    public void A_console_that_cannot_be_written_does_not_stop_the_program()
    {
        var console = Console.Error;
        // Every write to the Linux device /dev/full fails with "no space left". Without a buffer
        // and with AutoFlush, the failure occurs within Log.Info and not at some later flush.
        using var full = new StreamWriter(new FileStream("/dev/full", FileMode.Open, FileAccess.Write, FileShare.ReadWrite, bufferSize: 0)) { AutoFlush = true };
        Console.SetError(full);
        Log.ToConsole = true;
        try
        {
            Log.Info("still here");
        }
        finally
        {
            Console.SetError(console);
        }

        Assert.Equal("still here", Assert.Single(entries).Message);
    }

    [Fact]
    public void The_log_file_of_the_previous_run_is_kept_under_another_name()
    {
        string path = folder.Write("log.txt", "the last run");
        Log.OpenFile(path);
        Log.CloseFile();
        // Opening moves the existing text to "log.txt.last" and starts an empty file.
        Assert.Equal(("", "the last run"), (File.ReadAllText(path), File.ReadAllText(path + ".last")));
    }

    [Theory]
    [InlineData("""{"openId":"12","token":"a b\"c","channel":3}""", """{"openId":"12","token":"***","channel":3}""")]
    [InlineData("""{"body":"{\"accessToken\":\"abc\",\"n\":1}"}""", """{"body":"{\"accessToken\":\"***\",\"n\":1}"}""")]
    [InlineData("http://host/a?id=1&access_token=abc&b=2", "http://host/a?id=1&access_token=***&b=2")]
    [InlineData("Authorization: Bearer abc.def", "Authorization: Bearer ***")]
    [InlineData("""{"pfKey":"abc","confirm_code":"123"}""", """{"pfKey":"***","confirm_code":"***"}""")]
    [InlineData("""{"ossAccessKeySecret": 123}""", """{"ossAccessKeySecret": ***}""")]
    [InlineData("""{"tokens":["a]","b"],"key":{"secret":{"a":"}","b":[1]}},"n":1}""", """{"tokens":***,"key":{"secret":***},"n":1}""")]
    [InlineData("{\"password\":\"it breaks off", "{\"password\":\"***\"")]
    public void Secrets_are_masked_in_log_texts(string text, string masked) => Assert.Equal(masked, Secrets.MaskFields(text));

    [Theory]
    [InlineData("a")]
    [InlineData("token")]
    [InlineData("token ")]
    [InlineData("\\")]
    public void A_long_repetitive_text_is_searched_for_secrets_within_seconds(string piece)
    {
        // Up to 1.2 million characters that look like the start of a field but never have a value,
        // so the text must come back unchanged. A search that rescans the rest at each piece would
        // take quadratic time and exceed the limit.
        string letters = string.Concat(Enumerable.Repeat(piece, 200_000));
        var watch = Stopwatch.StartNew();
        Assert.Equal(letters, Secrets.MaskFields(letters));
        Assert.InRange(watch.Elapsed.TotalSeconds, 0, 5);
    }

    [Fact]
    public void A_repeated_log_line_is_written_with_its_count_only_the_10th_100th_1000th_time_and_so_on()
    {
        var lines = new LogDeduplication();
        // Each text is passed 1000 times, in turns, so counts must be kept per text and not just
        // for direct repeats. Take returns null for a line to be dropped, and OfType removes
        // those.
        var written = Enumerable.Range(0, 2000).Select(i => lines.Take(i % 2 == 0 ? "even" : "odd")).OfType<string>().Where(static line => line.StartsWith("odd")).ToArray();
        Assert.Equal(["odd", "odd (10 times by now)", "odd (100 times by now)", "odd (1000 times by now)"], written);
    }

    private static void Fail(LogEntry entry) => throw new InvalidOperationException("on purpose");

    private void Keep(LogEntry entry)
    {
        // Parallel.For logs from several threads, and List is not safe for concurrent adds.
        lock (entries) entries.Add(entry);
    }
}
