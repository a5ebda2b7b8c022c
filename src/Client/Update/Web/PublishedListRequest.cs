using Startup;

namespace KX.Manager;

/// <summary>Fetches a list of files with its signature. It succeeds only with a list that the publisher signed.</summary>
internal sealed class PublishedListRequest(string url, float waitContinuedTime) : AsyncRequest
{
    private readonly WebRequest list = new(url, waitContinuedTime);
    private readonly WebRequest signature = new(PublishedList.AddressOfSignature(url), waitContinuedTime);
    private bool _isDone;
    private string _error = "";

    public override bool isDone => _isDone;

    public override string error => _error;

    public bool IsGenuine { get; private set; }

    public string text => list.text ?? "";

    public override void OnStart()
    {
        list.Start();
        signature.Start();
    }

    public override void OnUpdate()
    {
        if (_isDone || !list.isDone || !signature.isDone) return;
        _isDone = true;
        if (list.state != WebRequest.RequestState.Success) _error = list.error;
        else if (signature.state != WebRequest.RequestState.Success) _error = $"There is no signature for {url}: {signature.error}";
        else if (!PublishedList.IsGenuine(list.data, signature.data)) _error = $"The publisher did not sign {url}.";
        else IsGenuine = true;
    }

    public override void Dispose()
    {
        base.Dispose();
        list.Dispose();
        signature.Dispose();
    }
}
