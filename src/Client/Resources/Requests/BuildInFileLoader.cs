namespace KX.Manager;

/// <summary>Reads one whole file, whether it came with the game, lies in a folder or on a web server.</summary>
public sealed class BuildInFileLoader(string path) : AsyncRequest
{
    private WebCall? _www;

    public enum RequestState
    {
        None = 0,
        NotStart = 1,
        Loading = 2,
        Success = 3,
        Error = 4,
    }

    /// <summary>No copy on the way may answer for a server.</summary>
    public string path { get; } = path.Contains("http://") ? $"{path}?timestamp={Environment.TickCount64}" : path;

    public RequestState state => (RequestState)CurrentStage;

    public byte[]? data => _www?.Data.ToArray();

    public string? text => _www?.Text;

    public override void OnStart() => _www = WebCall.Get(Path.IsPathFullyQualified(path) ? new Uri(path).AbsoluteUri : path).Send();

    public override void OnUpdate()
    {
        if (HasEnded || _www is not { IsDone: true }) return;
        if (_www.Error is { } problem) Fail(problem);
        else Succeed();
    }

    public override void Dispose()
    {
        base.Dispose();
        _www?.Dispose();
        _www = null;
    }
}
