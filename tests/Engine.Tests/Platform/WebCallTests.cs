/*
 * Runs WebCall against an HTTP server within the test process, and against local and packaged
 * files. The constructor starts Serve, which takes one request after another and lets Answer
 * choose the response by path. Tests either pump GameLoop through RunFrame until the call is done,
 * or block in Finish. Closing the server in Dispose ends the Serve loop.
 */
using System.Net;
using System.Text;

namespace Engine.Tests.Platform;

public sealed class WebCallTests : IDisposable
{
    private readonly TemporaryFolder folder = new();
    private readonly HttpListener server = new();
    private readonly string address = $"http://127.0.0.1:{FreePort.Find()}/";

    public WebCallTests()
    {
        server.Prefixes.Add(address);
        server.Start();
        // Not awaited: Serve runs up to its first wait for a request and then goes on in the
        // background. It handles the exception that server.Close causes there.
        _ = Serve();
    }

    public void Dispose()
    {
        server.Close();
        folder.Dispose();
    }

    [Fact]
    public void A_response_completes_the_call_on_the_main_thread()
    {
        var call = WebCall.Get(address + "hello");
        int thread = 0;
        call.Completed += _ => thread = Environment.CurrentManagedThreadId;
        call.Send();
        // The call completes only while frames run, so the test thread plays the main thread and
        // must be the one that raises Completed.
        Assert.True(SpinWait.SpinUntil(() => RunFrame(call), 30_000));
        Assert.Equal((null, "hello 你", 200, 1f), (call.Error, call.Text, call.Status, call.Progress));
        Assert.Equal(Environment.CurrentManagedThreadId, thread);
    }

    [Fact]
    public void Forms_are_sent_URL_encoded_or_as_multipart_data()
    {
        var line = WebCall.Post(address + "echo", new WebForm().Add("error_info", "a&b=你"))
            .SetHeader("Content-Type", "application/x-www-form-urlencoded;charset=utf-8");
        line.Finish();
        // "&", "=" and the three UTF-8 bytes of the last character are percent-encoded, as a bare
        // "&" or "=" would split the field. The content type set by hand is sent as it is.
        Assert.Equal("application/x-www-form-urlencoded;charset=utf-8\nerror_info=a%26b%3D%E4%BD%A0", line.Text);

        var parts = WebCall.Post(address + "echo", new WebForm().Add("id", "7").AddFile("file", "a line"u8.ToArray(), "Log_7.log"));
        parts.Finish();
        Assert.StartsWith("multipart/form-data; boundary=", parts.Text);
        Assert.Matches(@"(?s)name=id\s+7\s.*name=file; filename=Log_7\.log.*\r\n\r\na line\r\n", parts.Text);
    }

    [Fact]
    public void A_download_becomes_a_file_only_when_it_is_complete()
    {
        string path = Path.Combine(folder.Path, "new/large.bin");
        var call = WebCall.Get(address + "large");
        call.SaveTo = path;
        var told = (Received: 0L, Total: 0L, Existed: false);
        // Existed stays true once the file has been seen during any progress report, so the false
        // expected below means that it never showed up early. The folder "new" does not exist
        // beforehand; the call has to create it.
        call.Received += (received, total) => told = (received, total, told.Existed || File.Exists(path));
        call.Finish();
        Assert.Equal((null, (300_000L, 300_000L, false), 300_000L), (call.Error, told, new FileInfo(path).Length));
    }

    [Theory]
    [InlineData("missing", "404 Not Found")]
    [InlineData("moved", "302 Found")]
    public void A_failed_download_keeps_the_previous_file_and_returns_the_page_of_the_error(string page, string error)
    {
        string path = folder.Write("file.txt", "previous");
        var call = WebCall.Get(address + page);
        call.SaveTo = path;
        call.Finish();
        // A redirect without a target counts as a failure like the 404. The page of the error goes
        // to Text and not into the file.
        Assert.Equal((error, "no such page", "previous"), (call.Error, call.Text, File.ReadAllText(path)));
        // No partial download may be left next to the old file.
        Assert.Equal([path], Directory.GetFileSystemEntries(folder.Path));
    }

    [Fact]
    public void A_call_fails_on_timeout_excessive_length_or_abort()
    {
        var silent = WebCall.Get(address + "stall");
        // "/stall" never answers and keeps the connection open, so only the timeout can end this
        // call.
        silent.Timeout = 0.2;
        silent.Finish();
        Assert.Equal("Nothing came for 0.2 seconds.", silent.Error);

        var endless = WebCall.Get(address + "large");
        // The answer has 300,000 bytes, far above this limit.
        endless.MaxBytes = 1000;
        endless.Finish();
        Assert.Equal("The answer is longer than 1000 bytes.", endless.Error);

        var aborted = WebCall.Get(address + "stall").Send();
        aborted.Abort();
        aborted.Finish();
        Assert.Equal("The call was aborted.", aborted.Error);

        var refused = WebCall.Get("http://127.0.0.1:1/");
        refused.Finish();
        // Port 1 is expected to have no listener. Only the presence of an error is checked, since
        // its text comes from the system.
        Assert.NotNull(refused.Error);
    }

    [Fact]
    public void A_slow_upload_may_take_longer_than_the_timeout()
    {
        // The server waits 50 ms after each of the first 24 MiB, at least 1.2 s in all and more
        // than the timeout of 1 s. The timeout must thus measure silence, not the whole duration.
        var call = WebCall.Post(address + "slow", new byte[32 << 20], "application/octet-stream");
        call.Timeout = 1;
        call.Finish();
        Assert.Equal((null, (32 << 20).ToString()), (call.Error, call.Text));
    }

    [Fact]
    public void Local_files_can_be_requested_by_file_URL_and_a_missing_packaged_file_is_an_error()
    {
        string file = folder.Write("a #1%.txt", "content");
        // The first two forms hold the space, "#" and "%" unescaped and must be taken literally;
        // the third is escaped and has a query to be ignored.
        foreach (string form in new[] { "file://" + file, "file:///" + file, new Uri(file).AbsoluteUri + "?v=1" })
        {
            var call = WebCall.Get(form);
            call.Finish();
            // The form is on both sides only so that a failure shows which one it was.
            Assert.Equal((form, null, "content"), (form, call.Error, call.Text));
        }

        var missing = WebCall.Get(PackagedFiles.Address + "/none.txt");
        missing.Finish();
        Assert.Equal("packaged:///none.txt does not come with the game.", missing.Error);
    }

    private static bool RunFrame(WebCall call)
    {
        // Runs one frame before looking, so that a finished call can be delivered in it.
        GameLoop.RunFrame(0.001);
        return call.IsDone;
    }

    private async Task Serve()
    {
        while (server.IsListening)
        {
            HttpListenerContext context;
            try
            {
                context = await server.GetContextAsync();
            }
            catch (Exception exception) when (exception is HttpListenerException or ObjectDisposedException)
            {
                return;
            }

            // Awaited, so a request is answered only after the previous one. "/stall" returns at
            // once and does not hold up the next.
            await Answer(context.Request, context.Response);
        }
    }

    private static async Task Answer(HttpListenerRequest request, HttpListenerResponse response)
    {
        byte[] answer = "hello 你"u8.ToArray();
        switch (request.Url!.AbsolutePath)
        {
            case "/echo":
                using (var reader = new StreamReader(request.InputStream))
                    answer = Encoding.UTF8.GetBytes($"{request.ContentType}\n{await reader.ReadToEndAsync()}");
                break;
            case "/slow":
                byte[] part = new byte[1 << 20];
                int length = 0;
                // Each round reads up to 1 MiB, less only at the end, and a count of 0 ends the
                // loop. The length grows after the delay, so the delays apply at 0 to 23 MiB.
                for (int count; (count = await request.InputStream.ReadAtLeastAsync(part, part.Length, throwOnEndOfStream: false)) > 0; length += count)
                {
                    // The last part is read without delays. It is already in the socket's buffers, so the client waits for the answer.
                    if (length < 24 << 20) await Task.Delay(50);
                }

                answer = Encoding.UTF8.GetBytes(length.ToString());
                break;
            case "/large":
                answer = new byte[300_000];
                break;
            case "/missing" or "/moved":
                response.StatusCode = request.Url.AbsolutePath == "/missing" ? 404 : 302;
                answer = "no such page"u8.ToArray();
                break;
            case "/stall":
                // Returns without closing the response, which leaves the client waiting.
                return;
        }

        // Tells the client the total that its progress reports show.
        response.ContentLength64 = answer.Length;
        try
        {
            await response.OutputStream.WriteAsync(answer);
            response.Close();
        }
        catch (HttpListenerException)
        {
            // The client has closed the connection.
        }
    }
}
