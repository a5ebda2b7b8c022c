namespace KX.Manager;

/// <summary>Downloads a file to the disk, without a proxy.</summary>
/// <param name="timeout">Milliseconds without progress after which the download fails.</param>
public sealed class WebClientRe(int timeout) : IDisposable
{
    private WebCall? call;

    /// <summary>
    /// Raised on the transfer thread with the bytes received so far and in total (-1 while unknown). A handler that blocks slows the download down.
    /// </summary>
    public event Action<long, long>? ProgressChanged;

    /// <summary>Raised on the transfer thread when the download has ended, with its error, or null if it succeeded.</summary>
    internal event Action<WebClientRe, string?>? FileCompleted;

    public int Timeout { get; set; } = timeout;

    /// <summary>The HTTP status code of the answer; 0 until there is one.</summary>
    public int Status => call?.Status ?? 0;

    public WebCall GetWebRequest(string address)
    {
        var request = WebCall.Get(address);
        request.Timeout = Timeout / 1000.0;
        request.UseProxy = false;
        return request;
    }

    /// <summary>Starts the download. The file appears when it is complete.</summary>
    internal void DownloadFileAsync(string address, string filePath)
    {
        call = GetWebRequest(address);
        call.SaveTo = filePath;
        call.Received += (sofar, total) => ProgressChanged?.Invoke(sofar, total);
        call.Transferred += (_, error) => FileCompleted?.Invoke(this, error);
        call.Send();
    }

    public void Dispose() => call?.Dispose();
}
