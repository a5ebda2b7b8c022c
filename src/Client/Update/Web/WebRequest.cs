namespace KX.Manager;

/// <summary>A request that loads the content of one address into memory. It fails when the transfer makes no progress for too long.</summary>
[Exposed]
public sealed class WebRequest : AsyncRequest
{
    private readonly string url;
    private readonly float waitContinuedTime;
    private WebCall? request;

    /// <summary>The time of the last progress, in seconds since the start of the program.</summary>
    private double timer;

    /// <summary>The number of bytes received when progress was last detected.</summary>
    private long received;

    /// <summary>Creates a request. It loads any web address, but only those files that scripts may read.</summary>
    /// <param name="url">The web address, or the path of the file.</param>
    /// <param name="waitContinuedTime">Seconds without progress after which the request fails.</param>
    /// <exception cref="UnauthorizedAccessException">Scripts have no access to the file.</exception>
    [Exposed]
    public WebRequest(string url, float waitContinuedTime)
        : this(WebCall.Get(IsOnTheWeb(url) ? url : $"file://{ScriptPath.ToRead(url)}"), waitContinuedTime)
    {
    }

    public WebRequest(WebCall request, float waitContinuedTime)
    {
        url = Secrets.WithoutQuery(request.Address);
        this.waitContinuedTime = waitContinuedTime;
        this.request = request;
        this.request.Timeout = 0;
    }

    [Exposed]
    public enum RequestState
    {
        None = 0,
        NotStart = 1,
        Loading = 2,
        Success = 3,
        Error = 4,
    }

    [Exposed] public RequestState state => (RequestState)CurrentStage;

    [Exposed] public override float progress => isDone ? 1 : request?.Progress ?? 0;

    [Exposed] public override string error => request is null && base.error.Length == 0 ? "other error" : base.error;

    [Exposed] public string? text => request?.Text;

    [Exposed] public byte[]? data => request?.Data.ToArray();

    public override void OnStart()
    {
        timer = Time.RealTime;
        request?.Send();
    }

    public override void OnUpdate()
    {
        if (HasEnded || request is null) return;
        if (!request.IsDone) Watch(request);
        else if (request.Error is { } problem) Fail(problem);
        else Succeed();
    }

    [Exposed]
    public override void Dispose()
    {
        base.Dispose();
        request?.Dispose();
        request = null;
    }

    private static bool IsOnTheWeb(string url) =>
        url.StartsWith("http://", StringComparison.OrdinalIgnoreCase) || url.StartsWith("https://", StringComparison.OrdinalIgnoreCase);

    private void Watch(WebCall request)
    {
        if (request.BytesReceived != received)
        {
            received = request.BytesReceived;
            timer = Time.RealTime;
        }
        else if (Time.RealTime - timer > waitContinuedTime)
        {
            request.Abort();
            Fail($"Request is timeout! {url}");
        }
    }
}
