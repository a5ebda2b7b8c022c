namespace KX.Manager;

/// <summary>A request that reads a whole file: a packaged one, one in a folder, or one on a web server.</summary>
public sealed class BuildInFileLoader(string path) : AsyncRequest
{
    private WebCall? www;

    public enum RequestState
    {
        None = 0,
        NotStart = 1,
        Loading = 2,
        Success = 3,
        Error = 4,
    }

    /// <summary>The path or address of the file. "http://" addresses get a timestamp, so that no proxy answers from its cache.</summary>
    public string path { get; } = path.Contains("http://") ? $"{path}?timestamp={Environment.TickCount64}" : path;

    public RequestState state => (RequestState)CurrentStage;

    public byte[]? data => www?.Data.ToArray();

    public string? text => www?.Text;

    public override void OnStart() => www = WebCall.Get(Path.IsPathFullyQualified(path) ? $"file://{path}" : path).Send();

    public override void OnUpdate()
    {
        if (HasEnded || www is not { IsDone: true }) return;
        if (www.Error is { } problem) Fail(problem);
        else Succeed();
    }

    public override void Dispose()
    {
        base.Dispose();
        www?.Dispose();
        www = null;
    }
}
