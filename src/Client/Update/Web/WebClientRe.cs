namespace KX.Manager;

/// <summary>Downloads files straight to where they belong, past any proxy.</summary>
/// <param name="timeout">Milliseconds in which the server has to answer, and then to send more.</param>
public sealed class WebClientRe(int timeout) : IDisposable
{
    private WebCall? call;

    /// <summary>Bytes so far and in all (-1 while unknown). The thread that reads tells it, so holding it up slows the download.</summary>
    public event Action<long, long>? ProgressChanged;

    /// <summary>The download is over, with its error or null. Told by the thread that read.</summary>
    internal event Action<WebClientRe, string?>? FileCompleted;

    public int Timeout { get; set; } = timeout;

    /// <summary>What the server answered, like 200 or 404.</summary>
    public int Status => call?.Status ?? 0;

    public WebCall GetWebRequest(string address)
    {
        var request = WebCall.Get(address);
        request.Timeout = Timeout / 1000.0;
        request.UseProxy = false;
        return request;
    }

    /// <summary>Begins. The file appears when it is complete.</summary>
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
