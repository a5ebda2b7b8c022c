namespace KX.Manager;

/// <summary>Reads one whole file, whether it came with the game, lies in a folder or on a web server.</summary>
public sealed class BuildInFileLoader : AsyncRequest
{
    private WebCall? _www;
    private string _error = "";

    public BuildInFileLoader(string path)
    {
        // No copy on the way may answer for the server.
        this.path = path.Contains("http://") ? $"{path}?timestamp={Environment.TickCount64}" : path;
        state = RequestState.NotStart;
    }

    public enum RequestState
    {
        None = 0,
        NotStart = 1,
        Loading = 2,
        Success = 3,
        Error = 4,
    }

    public string path { get; }

    public RequestState state { get; private set; }

    public byte[]? data => _www?.Data.ToArray();

    public string? text => _www?.Text;

    public override string error => _error;

    public override bool isDone => state is not (RequestState.NotStart or RequestState.Loading);

    public override void OnStart()
    {
        _www = WebCall.Get(Path.IsPathFullyQualified(path) ? new Uri(path).AbsoluteUri : path).Send();
        state = RequestState.Loading;
    }

    public override void OnUpdate()
    {
        if (state != RequestState.Loading || _www is not { IsDone: true }) return;
        _error = _www.Error ?? "";
        state = _www.Error is null ? RequestState.Success : RequestState.Error;
    }

    public override void Dispose()
    {
        base.Dispose();
        _www?.Dispose();
        _www = null;
        state = RequestState.None;
    }
}
