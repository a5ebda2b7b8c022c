/*
 * Checks the two outlets of the log: error reports sent over HTTP and the daily log file with its
 * upload. A local HttpListener plays the server for reports and uploads, while TemporaryGame holds
 * the files. The log keeps its switches in static members, so each test sets what it needs and
 * Dispose turns recording and reporting off again.
 */
using System.Net;
using KX;
using KX.Const;
using KX.Manager;
using KX.Utility;

namespace Client.Tests.Core;

public sealed class LogTests : IDisposable
{
    private readonly TemporaryGame game = new();
    private readonly HttpListener server = new();
    private readonly string address = $"http://127.0.0.1:{FreePort.Find()}/";

    public LogTests()
    {
        server.Prefixes.Add(address);
        server.Start();
    }

    public void Dispose()
    {
        GameLog.InitLog(true, false, "");
        OutputLogFile.recordLogFile = false;
        server.Close();
        game.Dispose();
    }

    [Fact]
    public async Task Error_reports_omit_repetitions_and_secrets()
    {
        GameLog.InitLog(true, true, address + "errorLogReport.php");

        Log.Warning("only a warning");
        Log.Error("it broke with token=abc123");
        Log.Error("it broke with token=abc123");
        Log.Error("and again");

        // Of the four entries, two must arrive as reports. If the warning or the repeated error
        // were sent too, it could take the place of "and again".
        string first = await Received(), second = await Received();
        Assert.Contains("error_info=", first);
        // The two texts are joined because the reports may arrive in either order.
        Assert.Contains("it broke", first + second);
        Assert.Contains("and again", first + second);
        Assert.DoesNotContain("abc123", first + second);

        // Reads one request as decoded text and answers it; without a request it fails after 30
        // seconds instead of waiting forever.
        async Task<string> Received()
        {
            var request = await server.GetContextAsync().WaitAsync(TimeSpan.FromSeconds(30));
            string text = WebUtility.UrlDecode(await new StreamReader(request.Request.InputStream).ReadToEndAsync());
            request.Response.Close();
            return text;
        }
    }

    [Fact]
    public void The_log_file_omits_warnings_and_its_rotation_keeps_the_previous_file()
    {
        string day = DateTime.Now.ToString("yyyyMMdd");
        game.Write($"log/outLog_{day}.log", "earlier");
        OutputLogFile.recordLogFile = true;
        GameLog.Log("first");
        GameLog.LogWarning("unheard");

        // Afterwards the entries logged before and after this call stand in the same file, and the
        // text "earlier" is found in the outLog_last file.
        OutputLogFile.TempToCurrent();
        GameLog.LogError("second");
        OutputLogFile.recordLogFile = false;
        GameLog.Log("too late");

        string written = game.Read($"log/outLog_{day}.log");
        Assert.StartsWith("System Info： ", written);
        Assert.Matches(@"\[.+\] \[Log\] : first", written);
        // An error is followed by a stack trace, hence the indented "at" on the next line.
        Assert.Matches(@"\[Error\] : second\r?\n +at ", written);
        Assert.DoesNotContain("unheard", written);
        Assert.DoesNotContain("too late", written);
        Assert.Equal("earlier", game.Read($"log/outLog_last_{day}.log"));
    }

    [Fact]
    public async Task A_log_file_is_uploaded_with_its_latest_entry()
    {
        ClientSettings.Current = new ClientSettings { LogUploadAddress = address };
        game.Add<AsyncRequestManager>();
        OutputLogFile.recordLogFile = true;
        GameLog.Log("what happened");
        // The upload starts right after the entry is logged, so the entry has to be in the
        // uploaded file already.
        OutputLogFile.instance.StartUploadFile(2);

        var request = await server.GetContextAsync().WaitAsync(TimeSpan.FromSeconds(30), TestContext.Current.CancellationToken);
        string text = await new StreamReader(request.Request.InputStream).ReadToEndAsync(TestContext.Current.CancellationToken);
        request.Response.Close();
        ClientSettings.Current = new ClientSettings();
        Assert.Matches(@"name=""?file""?; filename=""?Log_unknown_[\w]+\.log", text);
        Assert.Contains("what happened", text);
    }
}
