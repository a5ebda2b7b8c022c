namespace KX.Manager;

/// <summary>A wait that a routine yields until a request is done.</summary>
[Exposed]
public sealed class AsyncRequestEnumerator(AsyncRequest request) : IWait
{
    public bool KeepWaiting => !request.isDone;
}
