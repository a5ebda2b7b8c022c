using Startup;

namespace KX.Manager;

/// <summary>Fetches a list of files with its signature. It succeeds only with a list that the publisher signed.</summary>
internal sealed class PublishedListRequest(string url, float waitContinuedTime) : AsyncRequest
{
    private readonly WebRequest list = new(url, waitContinuedTime);
    private readonly WebRequest signature = new(PublishedList.AddressOfSignature(url), waitContinuedTime);
    public bool IsGenuine => CurrentStage == Stage.Success;

    public string text => list.text ?? "";

    public override void OnStart()
    {
        list.Start();
        signature.Start();
    }

    public override void OnUpdate()
    {
        if (HasEnded || !list.isDone || !signature.isDone) return;
        if (list.state != WebRequest.RequestState.Success) Fail(list.error);
        else if (signature.state != WebRequest.RequestState.Success) Fail($"There is no signature for {url}: {signature.error}");
        else if (!PublishedList.IsGenuine(list.data, signature.data)) Fail($"The publisher did not sign {url}.");
        else Succeed();
    }

    public override void Dispose()
    {
        base.Dispose();
        list.Dispose();
        signature.Dispose();
    }
}
