using System.Diagnostics.CodeAnalysis;
using System.Security.Authentication;
using System.Text;

namespace Engine.Platform;

/// <summary>An asynchronous request for one address: a download or an upload. Completes on the main thread.</summary>
/// <remarks>Supports http, https and file addresses, and those of <see cref="PackagedFiles"/>.</remarks>
public sealed class WebCall : Operation, IDisposable
{
    /// <summary>
    /// The maximum length in bytes of a web response that isn't saved to a file. Beyond it, the request fails, so that an endless response can't
    /// exhaust the memory.
    /// </summary>
    private const long MaxInMemory = 64 << 20;

    private readonly HttpMethod method;
    private readonly HttpContent? body;
    private readonly List<(string Name, string Value)> headers = [];
    private readonly CancellationTokenSource stop = new();
    private Task<string?>? transfer;
    private byte[]? data;
    private long received;
    private long total = -1;

    private WebCall(HttpMethod method, string address, HttpContent? body)
    {
        this.method = method;
        this.body = body;
        Address = address;
    }

    /// <summary>
    /// Raised on the transfer thread, with the bytes received so far and in total (-1 if unknown). Nothing more is read until the
    /// handler returns.
    /// </summary>
    public event Action<long, long>? Received;

    /// <summary>Raised on the transfer thread at the end of the transfer, before the operation completes. The text is the error, or null. An
    /// exception of the handler makes the request fail.</summary>
    public event Action<WebCall, string?>? Transferred;

    public string Address { get; }

    /// <summary>The path of a file that receives a successful response, instead of the memory. The file appears once it is complete.</summary>
    public string? SaveTo { get; set; }

    /// <summary>The seconds without progress after which the request fails; 0 disables the timeout.</summary>
    public double Timeout { get; set; } = 60;

    /// <summary>The maximum length of the response in bytes. The request fails if it is exceeded. A web response that isn't saved to a file
    /// may have at most 64 MiB.</summary>
    public long MaxBytes { get; set; } = long.MaxValue;

    /// <summary>Whether the system's proxy is used.</summary>
    public bool UseProxy { get; set; } = true;

    /// <summary>The HTTP status code, like 200 or 404; 0 before the response and for files.</summary>
    public int Status { get; private set; }

    /// <summary>The exception that interrupted the transfer, for more details than <see cref="Operation.Error"/>. Null after a timeout.</summary>
    public Exception? Cause { get; private set; }

    public long BytesReceived => Interlocked.Read(ref received);

    public override float Progress
    {
        get
        {
            long all = Interlocked.Read(ref total);
            return IsDone ? 1 : all <= 0 ? 0 : Math.Min(BytesReceived / (float)all, 0.999f);
        }
    }

    /// <summary>The response body, once it is complete, also of an error response. Empty when it was saved to a file.</summary>
    public ReadOnlyMemory<byte> Data => IsDone || transfer is { IsCompleted: true } ? data : default;

    /// <summary>The response body decoded as UTF-8, without a byte order mark.</summary>
    public string Text
    {
        get
        {
            var bytes = Data.Span;
            return Encoding.UTF8.GetString(bytes.StartsWith(Encoding.UTF8.Preamble) ? bytes[Encoding.UTF8.Preamble.Length..] : bytes);
        }
    }

    public static WebCall Get(string address) => new(HttpMethod.Get, address, null);

    public static WebCall Post(string address, WebForm form) => new(HttpMethod.Post, address, form.ToContent());

    public static WebCall Post(string address, byte[] body, string contentType) =>
        new WebCall(HttpMethod.Post, address, new ByteArrayContent(body)).SetHeader("Content-Type", contentType);

    public WebCall SetHeader(string name, string value)
    {
        headers.Add((name, value));
        return this;
    }

    /// <summary>Starts the request.</summary>
    public WebCall Send()
    {
        SendAsync();
        return this;
    }

    /// <summary>Starts the request. The task returns the error, or null, and completes even if no frames run.</summary>
    public Task<string?> SendAsync() => transfer ??= Task.Run(Transfer);

    /// <summary>Starts the request if that hasn't happened yet, and blocks until it is complete.</summary>
    public override void Finish()
    {
        End(SendAsync().GetAwaiter().GetResult());
    }

    /// <summary>Aborts the request, which then ends with an error.</summary>
    public void Abort() => stop.Cancel();

    public void Dispose()
    {
        Abort();
        data = null;
    }

    private void End(string? error)
    {
        if (error is null) Succeed();
        else Fail(error);
    }

    private async Task<string?> Transfer()
    {
        string? error = null;
        using var silence = CancellationTokenSource.CreateLinkedTokenSource(stop.Token);
        try
        {
            if (LocalFile.Find(Address) is { } file) await ReadFile(file, silence);
            else error = await Fetch(silence);
        }
        catch (OperationCanceledException)
        {
            error = stop.IsCancellationRequested ? "The call was aborted." : $"Nothing came for {Timeout} seconds.";
        }
        catch (Exception exception)
        {
            // Every error of the transfer is reported to the caller. Certificate errors are described by the inner exception.
            Cause = exception;
            error = (exception.InnerException as AuthenticationException ?? exception).Message;
        }

        try
        {
            Transferred?.Invoke(this, error);
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            error ??= exception.Message;
        }

        MainThread.Post(() => End(error));
        return error;
    }

    private async Task ReadFile(string path, CancellationTokenSource silence)
    {
        await using var source = File.OpenRead(path);
        await Read(source, source.Length, silence);
    }

    /// <summary>Whether the received data is written to <see cref="SaveTo"/>. The body of an error response stays in memory.</summary>
    [MemberNotNullWhen(true, nameof(SaveTo))]
    private bool IsSaved => SaveTo is not null && Status is 0 or (>= 200 and < 300);

    /// <summary>Sends the HTTP request and reads the response. Returns the error, or null. An error status counts as an error, but its body is
    /// kept.</summary>
    /// <param name="silence">Cancelled by <see cref="Abort"/>, and when nothing arrives for <see cref="Timeout"/> seconds.</param>
    private async Task<string?> Fetch(CancellationTokenSource silence)
    {
        using var request = new HttpRequestMessage(method, Address);
        foreach (var (name, value) in headers)
        {
            if (request.Headers.TryAddWithoutValidation(name, value) || body is null) continue;
            body.Headers.Remove(name);
            body.Headers.TryAddWithoutValidation(name, value);
        }

        if (body is not null) request.Content = new ReportingContent(body, () => StartSilence(silence));
        StartSilence(silence);
        using var response = await WebClients.For(UseProxy).SendAsync(request, HttpCompletionOption.ResponseHeadersRead, silence.Token);
        Status = (int)response.StatusCode;
        if (!IsSaved) MaxBytes = Math.Min(MaxBytes, MaxInMemory);
        await using var source = await response.Content.ReadAsStreamAsync(silence.Token);
        await Read(source, response.Content.Headers.ContentLength ?? -1, silence);
        return response.IsSuccessStatusCode ? null : $"{Status} {response.ReasonPhrase}";
    }

    private async Task Read(Stream source, long length, CancellationTokenSource silence)
    {
        Interlocked.Exchange(ref total, length);
        if (!IsSaved)
        {
            var memory = new MemoryStream();
            await Copy(source, memory, silence);
            data = memory.ToArray();
            return;
        }

        await SafeFile.Write(SaveTo, target => Copy(source, target, silence));
    }

    private async Task Copy(Stream source, Stream target, CancellationTokenSource silence)
    {
        byte[] buffer = new byte[64 * 1024];
        while (true)
        {
            StartSilence(silence);
            int count = await source.ReadAsync(buffer, silence.Token);
            if (count == 0) break;
            // A handler may delay the transfer on purpose, so its time doesn't count for the timeout.
            silence.CancelAfter(System.Threading.Timeout.Infinite);
            await target.WriteAsync(buffer.AsMemory(0, count), stop.Token);
            long sofar = Interlocked.Add(ref received, count);
            if (sofar > MaxBytes) throw new IOException($"The answer is longer than {MaxBytes} bytes.");
            Received?.Invoke(sofar, total);
        }

        if (total >= 0 && received < total) throw new IOException("The answer ended too early.");
    }

    private void StartSilence(CancellationTokenSource silence)
    {
        if (Timeout > 0) silence.CancelAfter(TimeSpan.FromSeconds(Timeout));
    }
}
