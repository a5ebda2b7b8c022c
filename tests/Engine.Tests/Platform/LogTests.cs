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
    public void An_error_says_where_it_was_written()
    {
        Log.Error("no such thing", "Tests");
        Log.Info("all is well");
        Assert.Equal(("Tests: no such thing", LogLevel.Error), (entries[0].Message, entries[0].Level));
        Assert.Contains(nameof(An_error_says_where_it_was_written), entries[0].StackTrace.Split('\n')[0]);
        Assert.Equal(new LogEntry("all is well", "", LogLevel.Log), entries[1]);
    }

    [Fact]
    public void Lines_of_many_threads_arrive_whole_and_a_failing_listener_stops_nobody()
    {
        string path = Path.Combine(folder.Path, "log.txt");
        folder.Write("log.txt", "the last run");
        Log.OpenFile(path);
        Log.Written += Fail;
        Log.Info($"line 0 {new string('x', 200)}");
        Log.Written -= Fail;
        Parallel.For(1, 500, static i => Log.Info($"line {i} {new string('x', 200)}"));
        Log.CloseFile();

        string[] lines = File.ReadAllLines(path);
        Assert.Equal(500, lines.Length);
        Assert.All(lines, static line => Assert.Matches(@"^\d\d:\d\d:\d\d\.\d\d\d Log: line \d+ x{200}$", line));
        Assert.Equal("the last run", File.ReadAllText(path + ".last"));
    }

    [Theory]
    [InlineData("""{"openId":"12","token":"a b\"c","channel":3}""", """{"openId":"12","token":"***","channel":3}""")]
    [InlineData("""{"body":"{\"accessToken\":\"abc\",\"n\":1}"}""", """{"body":"{\"accessToken\":\"***\",\"n\":1}"}""")]
    [InlineData("http://host/a?id=1&access_token=abc&b=2", "http://host/a?id=1&access_token=***&b=2")]
    [InlineData("Authorization: Bearer abc.def", "Authorization: Bearer ***")]
    [InlineData("""{"pfKey":"abc","confirm_code":"123"}""", """{"pfKey":"***","confirm_code":"***"}""")]
    [InlineData("""{"ossAccessKeySecret": 123}""", """{"ossAccessKeySecret": ***}""")]
    public void Secrets_are_masked_in_texts(string text, string masked) => Assert.Equal(masked, Secrets.MaskFields(text));

    [Fact]
    public void A_picture_written_as_letters_holds_no_log_up()
    {
        string letters = new('a', 200_000);
        var watch = Stopwatch.StartNew();
        Assert.Equal(letters, Secrets.MaskFields(letters));
        Assert.InRange(watch.Elapsed.TotalSeconds, 0, 5);
    }

    private static void Fail(LogEntry entry) => throw new InvalidOperationException("on purpose");

    private void Keep(LogEntry entry)
    {
        lock (entries) entries.Add(entry);
    }
}
