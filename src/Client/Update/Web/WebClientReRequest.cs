using KX.Utility;

namespace KX.Manager;

/// <summary>Downloads one file to its place on the disk.</summary>
public sealed class WebClientReRequest(string path, string localPath) : AsyncRequest
{
    private const int Patience = 10000;

    private WebClientRe? _www;
    private string _error = "";

    // The reading thread writes it last, after the error.
    private volatile RequestState _state = RequestState.NotStart;

    public enum RequestState
    {
        None = 0,
        NotStart = 1,
        Loading = 2,
        Success = 3,
        Error = 4,
    }

    public RequestState state => _state;

    public override bool isDone => _state is not (RequestState.NotStart or RequestState.Loading);

    public override string error => _error;

    public override void OnStart()
    {
        _www = new WebClientRe(Patience);
        _www.FileCompleted += (_, problem) => End(problem);
        _state = RequestState.Loading;
        _www.DownloadFileAsync(path, localPath);
    }

    public override void OnUpdate()
    {
    }

    public override void Dispose()
    {
        base.Dispose();
        _www?.Dispose();
        _www = null;
        _state = RequestState.None;
    }

    private void End(string? problem)
    {
        if (problem is not null)
        {
            _error = problem;
            GameLog.LogError($"UpdateResource res_files_diff_info  下载失败{path} error {problem}");
        }

        _state = problem is null ? RequestState.Success : RequestState.Error;
    }
}
