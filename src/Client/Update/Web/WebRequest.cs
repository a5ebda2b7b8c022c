namespace KX.Manager;

/// <summary>Fetches one address into memory, and gives up when the transfer stands still for too long.</summary>
[Exposed]
public sealed class WebRequest : AsyncRequest
{
    private readonly string _url;
    private readonly float _waitContinuedTime;
    private WebCall? _request;

    /// <summary>When something last moved, and how much had come by then.</summary>
    private double _timer;
    private long received;

    /// <summary>For scripts, which come from a server: they fetch from the web, and files that they may read.</summary>
    /// <param name="url">The address.</param>
    /// <param name="waitContinuedTime">Seconds in which something has to come.</param>
    [Exposed]
    public WebRequest(string url, float waitContinuedTime)
        : this(WebCall.Get(IsOnTheWeb(url) ? url : $"file://{ScriptPath.ToRead(url)}"), waitContinuedTime)
    {
    }

    public WebRequest(WebCall request, float waitContinuedTime)
    {
        _url = Secrets.WithoutQuery(request.Address);
        _waitContinuedTime = waitContinuedTime;
        _request = request;
        _request.Timeout = 0;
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

    [Exposed] public override float progress => isDone ? 1 : _request?.Progress ?? 0;

    [Exposed] public override string error => _request is null && base.error.Length == 0 ? "other error" : base.error;

    [Exposed] public string? text => _request?.Text;

    [Exposed] public byte[]? data => _request?.Data.ToArray();

    public override void OnStart()
    {
        _timer = Time.RealTime;
        _request?.Send();
    }

    public override void OnUpdate()
    {
        if (HasEnded || _request is null) return;
        if (!_request.IsDone) Watch(_request);
        else if (_request.Error is { } problem) Fail(problem);
        else Succeed();
    }

    [Exposed]
    public override void Dispose()
    {
        base.Dispose();
        _request?.Dispose();
        _request = null;
    }

    private static bool IsOnTheWeb(string url) =>
        url.StartsWith("http://", StringComparison.OrdinalIgnoreCase) || url.StartsWith("https://", StringComparison.OrdinalIgnoreCase);

    private void Watch(WebCall request)
    {
        if (request.BytesReceived != received)
        {
            received = request.BytesReceived;
            _timer = Time.RealTime;
        }
        else if (Time.RealTime - _timer > _waitContinuedTime)
        {
            request.Abort();
            Fail($"Request is timeout! {_url}");
        }
    }
}
